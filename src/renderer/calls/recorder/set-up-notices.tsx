// The two notices that ask for something without which no call can be recorded. Neither can be closed.
import { useState } from 'react'
import type { Workspace } from '../../../bridge/account/workspace-choice'
import type { RecorderPermission } from '../../../bridge/recorder/recorder-state'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { useAction } from '../../shared/reads/use-action'
import { NoticeFrame } from './notice-frame'

/**
 * The `Record` type demands an entry for every permission, so a new one doesn't compile until it
 * has a name and a reason here.
 */
const PERMISSIONS: Readonly<Record<RecorderPermission, { name: string; why: string }>> = {
  accessibility: { name: 'Accessibility', why: 'Lets Vemra notice when a call starts.' },
  'screen-capture': { name: 'Screen and system audio recording', why: 'Lets Vemra record the call.' },
  microphone: { name: 'Microphone', why: 'Records your side of the call.' },
}
const PERMISSIONS_COPY = {
  title: 'Vemra needs permission to record calls',
  allow: 'Allow',
  // The visible text is the same in each row, so the label carries the permission's name: "Allow
  // Microphone".
  allowLabel: (name: string) => `Allow ${name}`,
  asking: 'Asking…',
  askingLabel: (name: string) => `Asking for ${name}`,
  failed: "Couldn't ask for that permission. Try again.",
}
const WORKSPACES_COPY = {
  title: 'Which workspace are your calls for?',
  explanation:
    'You belong to more than one. Vemra saves the calls it records to the one you pick. You can change it any time from your account menu, at the bottom left.',
  failed: "Couldn't save that. Try again.",
}

/**
 * Shows a row for each missing permission, in the order given, and sends one request at a time. A
 * granted permission isn't removed here: its row goes when the recorder reports a new `missing`.
 */
export function Permissions({ missing }: { missing: readonly RecorderPermission[] }) {
  // The permission asked for last. It isn't cleared after the request, so it means something just
  // while `busy` is true.
  const [asked, setAsked] = useState<RecorderPermission | null>(null)
  const { busy, error, run } = useAction(
    (permission: RecorderPermission) => {
      // Set before the request goes out, so the pressed row can say "Asking…" while the answer is
      // pending.
      setAsked(permission)
      return vemra.recorder.requestPermission(permission)
    },
    { failed: PERMISSIONS_COPY.failed, logName: 'recorder.permission_request_failed' },
  )

  const rows = missing.map((permission) => {
    const { name, why } = PERMISSIONS[permission]
    // With accessibility and microphone missing and the microphone pressed, `asked === permission`
    // holds for the microphone alone. Its button says "Asking…" and the other still says "Allow",
    // though `busy` marks both as disabled.
    const isAsking = busy && asked === permission
    return (
      <li key={permission} className="flex items-center justify-between gap-4">
        <p>
          <strong className="block type-strong text-primary">{name}</strong> {why}
        </p>
        <Button
          variant="secondary"
          size="bar"
          aria-label={isAsking ? PERMISSIONS_COPY.askingLabel(name) : PERMISSIONS_COPY.allowLabel(name)}
          aria-disabled={busy}
          onClick={() => run(permission)}
        >
          {isAsking ? PERMISSIONS_COPY.asking : PERMISSIONS_COPY.allow}
        </Button>
      </li>
    )
  })
  return (
    <NoticeFrame
      tone="amber"
      icon="triangleAlert"
      title={PERMISSIONS_COPY.title}
      body={
        <>
          {error && <FormError>{error}</FormError>}
          <ul className="mt-2 grid max-w-md gap-2">{rows}</ul>
        </>
      }
    />
  )
}

/**
 * Shows a button for each workspace and sends the id of the one pressed. A successful choice
 * changes nothing here: the notice goes when the recorder leaves 'needs-workspace'. After a
 * failure the choices stay, with the error below them, for another try.
 */
export function Workspaces({ workspaces }: { workspaces: readonly Workspace[] }) {
  const { busy, error, run } = useAction((id: string) => vemra.recorder.chooseWorkspace(id), {
    failed: WORKSPACES_COPY.failed,
    subject: WORKSPACES_COPY.title,
    logName: 'workspace.choose_failed',
  })
  // Keyed and sent by id, because two workspaces may have the same name. A long name is cut at the
  // button's greatest width, and `dir="auto"` lets each name run in its own direction.
  const choices = workspaces.map(({ id, name }) => (
    <Button key={id} variant="secondary" size="bar" className="max-w-56" aria-disabled={busy} onClick={() => run(id)}>
      <span dir="auto" data-tip-cut className="truncate">
        {name}
      </span>
    </Button>
  ))
  return (
    <NoticeFrame
      tone="amber"
      icon="triangleAlert"
      title={WORKSPACES_COPY.title}
      lines={<p className="measure">{WORKSPACES_COPY.explanation}</p>}
      body={
        <>
          <div className="mt-2 flex flex-wrap gap-2">{choices}</div>
          {error && <FormError>{error}</FormError>}
        </>
      }
    />
  )
}
