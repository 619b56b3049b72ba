const NOT_BUILT_YET = "This part of Vemra isn't here yet."

/** A placeholder for a screen that isn't built yet. */
export const NotBuiltYet = () => <p className="text-secondary">{NOT_BUILT_YET}</p>
