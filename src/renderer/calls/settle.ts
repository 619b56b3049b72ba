/** Stands in for the answer of a bridge call that threw. */
export const REJECTED = { status: 'rejected' } as const
export type Rejected = typeof REJECTED

/** The call's answer. A throw is logged under `logName` and becomes one more status. */
export async function settle<Answer>(logName: string, call: Promise<Answer>): Promise<Answer | Rejected> {
  try {
    return await call
  } catch (error) {
    console.error(logName, error)
    return REJECTED
  }
}

/** Whether it is unknown if the platform made the change. */
export const unanswered = ({ status }: { readonly status: string }) => status === 'rejected' || status === 'unavailable'
