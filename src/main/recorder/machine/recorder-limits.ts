/** How long a recording by hand runs before the person is asked whether to keep it going. */
export const BY_HAND_CHECK_IN_MS = 2 * 60 * 60_000
/** How long they have to answer. */
export const BY_HAND_ANSWER_MS = 10 * 60_000
/** A call is first reported without its title, which tells whether to ask about it. The question waits this long. */
export const TITLE_WAIT_MS = 4_000
/** How long the engine has to report a start that it was asked for. */
export const START_LIMIT_MS = 60_000
/** How long the engine has to report the end after it accepted a stop. */
export const STOP_CONFIRM_MS = 15_000
/** The wait before a refused stop that nobody watches is tried again. */
export const STOP_RETRY_MS = 10_000
