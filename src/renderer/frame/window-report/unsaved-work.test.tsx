/*
 * Checks what happens to unsaved work at each way out: signing out, closing the window, changing
 * the workspace and leaving an area. Small components stand for the work, either by registering
 * with the leave guard, by holding a text or by showing a filled textarea. The bridge is faked
 * before each test, and its sign-out and workspace mocks show whether the step was really taken.
 */
import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ReactNode, useEffect } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { InlineField } from '../../shared/fields/inline-field'
import { createLeaveGuard } from '../../shared/navigation/create-leave-guard'
import { LeaveGuardProvider, useLeaveGuard } from '../../shared/navigation/leave-guard'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { useHeldText } from '../../shared/unsent/held-texts'
import { useSignOut } from '../../shared/use-sign-out'
import { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { SignOutProvider } from '../account-menu/sign-out'
import { useSaveWhenAsked } from '../save-page'
import { useFrameNavigation } from '../use-frame-navigation'

const signOut = vi.fn(async () => ({ status: 'ok' }) as const)
const choose = vi.fn(async (id: string) => ({ id, name: id }))
/**
 * What `Draft` answers when the guard asks. It is read at that moment, so a test can let the save
 * succeed halfway without rendering again.
 */
let saved: boolean

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so `signOut` and `choose` go on
  // answering.
  vi.clearAllMocks()
  saved = false
  fakeBridge({
    app: { takeReopenArea: async () => null, allSent: async () => true },
    auth: { signOut },
    workspace: { choose },
  })
})

/** A screen whose save fails until `saved` is set. */
function Draft() {
  const guard = useLeaveGuard()
  // The effect returns what `register` gives back, so the check goes when the draft unmounts.
  useEffect(() => guard?.register(() => Promise.resolve(saved)), [guard])
  return null
}

const aroundDraft = ({ children }: { children: ReactNode }) => (
  <LeaveGuardProvider>
    <Draft />
    {children}
  </LeaveGuardProvider>
)

const Ask = () => (
  <button type="button" onClick={useSignOut()?.request}>
    Ask
  </button>
)

/**
 * Outside the component, so each render passes the same function to the hook.
 */
const holdsText = () => true
function HalfWrittenMessage() {
  useHeldText(holdsText)
  return null
}

// One kind of work per row: a save that fails at the guard, a text held without being on screen,
// and a textarea that is registered nowhere.
test.each([
  ['work that cannot be saved', Draft],
  ['a text that a sign-out would lose', HalfWrittenMessage],
  ['a half-written comment on screen', () => <textarea defaultValue="Half a word" />],
])('sign-out warns once about %s, then proceeds', async (_, Unsaved) => {
  const user = userEvent.setup()
  render(
    <KeptPagesProvider userId="ada">
      <LeaveGuardProvider>
        <Unsaved />
        <SignOutProvider recording={false}>
          <Ask />
        </SignOutProvider>
      </LeaveGuardProvider>
    </KeptPagesProvider>,
  )
  await user.click(screen.getByRole('button', { name: 'Ask' }))
  // The first press is answered with the warning and must not reach the bridge.
  await user.click(screen.getByRole('button', { name: 'Sign out' }))
  expect(screen.getByRole('alert').textContent).toMatch(/isn't saved/)
  expect(signOut).not.toHaveBeenCalled()

  // The second press, with the warning on screen, goes through although the work is still unsaved.
  await user.click(screen.getByRole('button', { name: 'Sign out' }))
  expect(signOut).toHaveBeenCalledOnce()
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a closing window is silent, and saves the text that is being typed into a field, which keeps the focus', async () => {
  const bridge = fakeBridge()
  // The guard has no checks registered: the field has to save because it is asked to, not because
  // somebody navigates.
  const guard = createLeaveGuard()
  const onSave = vi.fn()
  renderHook(() => useSaveWhenAsked(guard))
  render(
    <>
      <InlineField onSave={onSave} onCancel={() => {}} />
      <video>
        <track kind="captions" />
      </video>
    </>,
  )
  // Replaces the real `pause`, so the video needs no playback and the call can be counted.
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  const field = screen.getByRole('textbox')
  await userEvent.type(field, 'How we listen')
  await bridge.emit('app.onSaveAsked')
  // Exactly once: saving on request and keeping the focus must not lead to a second save of the
  // same text.
  expect(onSave).toHaveBeenCalledExactlyOnceWith('How we listen')
  expect(document.activeElement).toBe(field)
  expect(pause).toHaveBeenCalledOnce()
})

test('a workspace is changed only once everything is saved', async () => {
  const { result } = renderHook(() => useWorkspaceSwitch(false), { wrapper: aroundDraft })
  // `saved` is still false, so the draft's check refuses. The hook must then be back at rest,
  // neither changing nor showing an error, so that the person can try again.
  await act(async () => result.current.choose('other'))
  expect(choose).not.toHaveBeenCalled()
  expect(result.current).toMatchObject({ changing: false, error: null })

  saved = true
  await act(async () => result.current.choose('other'))
  expect(choose).toHaveBeenCalledWith('other')
})

test('the note about a workspace change during a recording ends with that recording', async () => {
  // The argument says whether a recording runs. No provider is around this one, so no draft can
  // hold the change back.
  const { result, rerender } = renderHook(useWorkspaceSwitch, { initialProps: true })
  await act(async () => result.current.choose('other'))
  expect(result.current.appliesNextCall).toBe(true)
  // The recording ends and another one starts. The note belonged to the first and must not return
  // with the second.
  rerender(false)
  rerender(true)
  expect(result.current.appliesNextCall).toBe(false)
})

test('an area is left only once everything is saved, and settings remember the previous area', async () => {
  const guard = createLeaveGuard()
  // A check that answers false refuses every move until `stop` removes it.
  const stop = guard.register(() => false)
  const { result } = renderHook(() => useFrameNavigation(guard))
  await act(async () => result.current.navigate('inbox'))
  expect(result.current.area).toBe('calls')
  stop()
  await act(async () => result.current.navigate('inbox'))
  // Settings have a page of their own, so this move records the area it leaves. The refused move
  // above left no trace: `cameFrom` is the inbox.
  await act(async () => result.current.navigate('settings'))
  expect(result.current).toMatchObject({ area: 'settings', cameFrom: 'inbox' })
})

test('the window reopens its area after a restart, unless the person has already navigated', async () => {
  const bridge = fakeBridge()
  const { result } = renderHook(() => useFrameNavigation(createLeaveGuard()))
  // Main answers after the hook has mounted. Nobody has navigated, so its area is taken over.
  await bridge.answer('app.takeReopenArea', 'tasks')
  expect(result.current.area).toBe('tasks')

  const second = renderHook(() => useFrameNavigation(createLeaveGuard()))
  // This time the person is faster. The late answer must not pull them from the inbox to the
  // tasks.
  await act(async () => second.result.current.navigate('inbox'))
  await bridge.answer('app.takeReopenArea', 'tasks')
  expect(second.result.current.area).toBe('inbox')
})
