// What a task screen shows while its data isn't ready.
import { useState } from 'react'
import { errorName } from '../../../bridge/error-name'
import { Button } from '../../shared/controls/button'
import { RetryButton } from '../../shared/controls/retry-button'
import { cx } from '../../shared/cx'
import { FormError } from '../../shared/fields/form-error'
import { passFocusOn } from '../../shared/focus/pass-focus-on'
import { useOpenWebPage } from '../../shared/navigation/use-open-web-page'
import { EmptyState } from '../../shared/states/empty-state'
import { PageMessage, type PageMessageProps } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { TaskIcon } from './task-icon'
import { TASKS_COPY, TASKS_FAIL_REASONS } from './tasks-copy'
import type { TasksFailReason } from './use-tasks-read'

/**
 * One skeleton row for each entry. The widths are also the React keys of the rows, so no width may
 * occur twice.
 */
const SKELETON_TITLE_WIDTHS = ['w-72', 'w-48', 'w-64', 'w-56', 'w-80', 'w-44', 'w-60']

type Message = { readonly title: string; readonly text: string }

/** A `PageMessage` below a rule, which lies on that of the tabs where there are any. When it goes, the focus stays there. */
export function TasksMessage(props: PageMessageProps) {
  return (
    <div ref={passFocusOn} className="-mt-px border-border border-t">
      <PageMessage {...props} />
    </div>
  )
}

export function OpenOnWeb() {
  // The hook holds the text of a failed opening. The button stays beside it, so the user can try
  // again.
  const { message, open } = useOpenWebPage()
  return (
    <>
      <Button variant="secondary" size="bar" onClick={() => open('tasks', TASKS_COPY.title)}>
        {TASKS_COPY.openInVemra}
      </Button>
      {message && (
        <div className="w-full">
          <FormError>{message}</FormError>
        </div>
      )}
    </>
  )
}

type TasksFailedProps = {
  readonly title?: string
  readonly reason: TasksFailReason
  readonly retrying: boolean
  readonly onRetry: () => void
}

/**
 * A caller can replace the title, but the text always follows from `reason`. The way to the web
 * stands beside the retry, so there is another way on when retrying doesn't help.
 */
export function TasksFailed({ title = TASKS_COPY.failedTitle, reason, retrying, onRetry }: TasksFailedProps) {
  return (
    <TasksMessage alert title={title} text={TASKS_FAIL_REASONS[reason]}>
      <RetryButton busy={retrying} onClick={onRetry} />
      <OpenOnWeb />
    </TasksMessage>
  )
}

export function TasksSignedOut() {
  // One value for the whole run, so a busy button and an error can't show together. It goes from
  // idle to busy, then back to idle or on to failed; a click after a failure starts again at busy.
  const [step, setStep] = useState<'idle' | 'busy' | 'failed'>('idle')

  /** Signing out is what brings up the sign-in screen. */
  async function signInAgain() {
    setStep('busy')
    try {
      const { status } = await vemra.auth.signOut()
      // An answer other than ok counts as a failure, just like a throw. After ok the button is
      // free again, should this message still be on screen.
      setStep(status === 'ok' ? 'idle' : 'failed')
    } catch (error) {
      console.error('tasks.sign_in_again_failed', { error: errorName(error) })
      setStep('failed')
    }
  }

  return (
    <TasksMessage alert title={TASKS_COPY.signedOutTitle} text={TASKS_COPY.signedOut}>
      <div className="flex flex-wrap items-center justify-center gap-3">
        <Button size="bar" busy={step === 'busy'} onClick={signInAgain}>
          {TASKS_COPY.signInAgain}
        </Button>
        {step === 'failed' && <FormError>{TASKS_COPY.signInAgainFailed}</FormError>}
      </div>
    </TasksMessage>
  )
}

/**
 * A constant outside the component, used when no `words` are passed. Both fields of `Message` are
 * required, so other words replace title and text together and never mix with these.
 */
const NOT_AVAILABLE: Message = { title: TASKS_COPY.notAvailableTitle, text: TASKS_COPY.notAvailable }

export function TasksNotAvailable({ words = NOT_AVAILABLE }: { words?: Message }) {
  // Has no `alert` and no retry, unlike the failed state: the only action offered is to open Vemra
  // on the web.
  return (
    <TasksMessage {...words}>
      <OpenOnWeb />
    </TasksMessage>
  )
}

/** It stays in view when the list scrolls sideways. */
export function TasksEmpty() {
  return (
    <div className="sticky left-0">
      <EmptyState icon={<TaskIcon name="tabList" />} title={TASKS_COPY.emptyTitle} description={TASKS_COPY.empty} />
    </div>
  )
}

export function TasksSkeleton() {
  // The status line carries the loading text, and the bones are hidden from screen readers, which
  // would find nothing to read in them. The top border has the same one-pixel pull as in
  // `TasksMessage`, so the rule stays in place when a message follows the skeleton.
  return (
    <>
      <SkeletonStatus>{TASKS_COPY.loading}</SkeletonStatus>
      <div aria-hidden className="-mt-px overflow-hidden border-border border-t px-4 sm:px-8">
        <div className="h-9" />
        <Bone className="my-3 h-4 w-28" />
        {SKELETON_TITLE_WIDTHS.map((width) => (
          <div key={width} className="flex h-10 items-center gap-8">
            <Bone className={cx('mr-auto h-3.5 max-w-1/2', width)} />
            <Bone radius="full" className="h-5.5 w-20" />
            <Bone className="h-3.5 w-12" />
          </div>
        ))}
      </div>
    </>
  )
}
