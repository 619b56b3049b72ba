let lastTick = 0

/** Orders reads, answers and what the person has seen. Unlike the clock it never ties and never goes back. */
export const emailTick = () => ++lastTick
