// Errors cross the bridge as text only, so the page knows this one by its first words.
const REFUSED = 'Vemra refused a request'

/** For a refusal that no rule knows. */
export const refusedRequest = (subject: string, status: number, code: string | null) =>
  new Error(`${REFUSED} for ${subject}: ${status} ${code ?? 'no code'}`)

/** Nothing was changed. After any other error of a bridge call it may have been: the answer may not have been readable. */
export const isRefusedRequest = (error: unknown) => error instanceof Error && error.message.includes(REFUSED)
