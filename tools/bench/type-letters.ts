/** From a letter at the start of a frame to the first task after that frame's paint. */
export const TYPE_LETTERS = `(async () => {
  const times = []
  for (const letter of ' the quick brown fox'.repeat(10)) {
    await new Promise(requestAnimationFrame)
    const startedAt = performance.now()
    document.execCommand('insertText', false, letter)
    await scheduler.postTask(() => {}, { priority: 'user-blocking' })
    times.push(performance.now() - startedAt)
  }
  return times
})()`
