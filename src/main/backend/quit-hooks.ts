export type ShutdownTask = () => unknown

/**
 * How a service takes part in a quit. Whoever has something to finish takes `onShutdown` as a required option, so that
 * a forgotten one doesn't compile. The tasks of all services run together, within ten seconds.
 */
export type OnShutdown = (task: ShutdownTask) => void

/** Called when the tasks have run and the app stays open after all: what they stopped must start again. */
export type OnStayOpen = (startAgain: () => void) => void

export type QuitHooks = { readonly onShutdown: OnShutdown; readonly onStayOpen: OnStayOpen }
