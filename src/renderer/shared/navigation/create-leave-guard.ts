/** True: the screen may be left. False: it may not, and shows why itself. A promise: it is saving first. */
export type LeaveCheck = () => boolean | Promise<boolean>
export type LeaveGuard = ReturnType<typeof createLeaveGuard>

/** Screens with unsaved work register a check, which runs before every navigation. */
export function createLeaveGuard() {
  const checks = new Set<LeaveCheck>()
  let waiting: (() => void) | null = null
  let clearBusy = () => {}

  function saveFirst(): boolean | Promise<boolean> {
    const answers = [...checks].map((check) => check())
    if (answers.every((answer) => answer === true)) return true
    if (answers.includes(false)) return false
    return Promise.all(answers).then((saved) => saved.every(Boolean))
  }

  function stay() {
    clearBusy()
    waiting = null
  }

  return {
    register(check: LeaveCheck) {
      checks.add(check)
      return () => void checks.delete(check)
    },
    saveFirst,
    /** Ends the move that waits for a save, if there is one. */
    stay,
    /** Whether this move waits for a save. */
    waitsFor: (go: () => void) => waiting === go,
    /** Calls `go` once every check allows it. A newer attempt replaces one that still waits for a save. */
    async attempt(go: () => void, busyOn?: () => HTMLElement | null) {
      stay()
      const answer = saveFirst()
      if (answer === true) return go()
      if (answer === false) return
      waiting = go
      clearBusy = markBusy(document.activeElement, busyOn)
      const saved = await answer
      if (waiting !== go) return
      stay()
      if (saved) go()
    },
  }
}

/** Marks the pressed control as busy, or the `busyOn` element if the press has unmounted it. */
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
