/** For the log: an error's message may quote what the person wrote, its name never does. */
export const errorName = (error: unknown) => (error instanceof Error ? error.name : 'unknown')
