/** True: the screen may be left. False: not now, and the screen says why itself. A promise: it is saving first. */
export type LeaveCheck = () => boolean | Promise<boolean>
export type LeaveGuard = ReturnType<typeof createLeaveGuard>

/** Screens with unsaved work register a check; whoever wants to leave them asks first. */
export function createLeaveGuard() {
  const checks = new Set<LeaveCheck>()
  let newest = 0

  function saveFirst(): boolean | Promise<boolean> {
    const answers = [...checks].map((check) => check())
    if (answers.every((answer) => answer === true)) return true
    if (answers.includes(false)) return false
    return Promise.all(answers).then((saved) => saved.every(Boolean))
  }

  return {
    register(check: LeaveCheck) {
      checks.add(check)
      return () => void checks.delete(check)
    },
    saveFirst,
    /** Moves once every check allows it. A newer move takes the place of one that still waits for a save. */
    async attempt(go: () => void, busyOn?: () => HTMLElement | null) {
      const mine = ++newest
      const answer = saveFirst()
      if (answer === true) return go()
      if (answer === false) return
      const settleMark = markBusy(document.activeElement, busyOn)
      const saved = await answer.finally(settleMark)
      if (saved && mine === newest) go()
    },
  }
}

/** Marks the pressed control, or its stand-in where the press has taken it off the page. */
function markBusy(pressed: Element | null, busyOn?: () => HTMLElement | null): () => void {
  let marked = pressed === document.body ? null : pressed
  marked?.setAttribute('aria-busy', 'true')
  const timer = setTimeout(() => {
    if (marked?.isConnected || !busyOn) return
    marked = busyOn()
    marked?.setAttribute('aria-busy', 'true')
  })
  return () => {
    clearTimeout(timer)
    marked?.removeAttribute('aria-busy')
  }
}
