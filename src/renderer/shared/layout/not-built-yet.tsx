const NOT_BUILT_YET = "This part of Vemra isn't here yet."

/** Keeps the place of a screen that is still to come. */
export const NotBuiltYet = () => <p className="text-secondary">{NOT_BUILT_YET}</p>
