/** Questions about calls that were typed and not sent, by call. They wait until the person signs out. */
export function createUnsentQuestions() {
  const questions = new Map<string, string>()
  return {
    read: (callId: string) => questions.get(callId) ?? '',
    keep(callId: string, text: string) {
      if (text.trim() === '') questions.delete(callId)
      else questions.set(callId, text)
    },
    holdsText: () => questions.size > 0,
    /** Calls have ids of their own, so nothing is dropped when another workspace is chosen. */
    keepOnly() {},
  }
}
export type UnsentQuestions = ReturnType<typeof createUnsentQuestions>
