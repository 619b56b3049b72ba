import { type MouseEvent, useState } from 'react'
import { Button } from '../controls/button'
import { FormError } from '../fields/form-error'
import { CopyTextButton } from './copy-text-button'
import { writeOn } from './keep-place'
import { savesOf } from './kept-saves'
import { KEPT_TEXT_COPY } from './kept-text-copy'
import type { KeptPlace } from './kept-text-state'
import { UnsavedVersion } from './unsaved-version'

const COPY = KEPT_TEXT_COPY.notice

type Props = {
  readonly place: KeptPlace
  /** The person's version: the kept text, or an aside copy. */
  readonly mine: string
  /** Null for the kept text. */
  readonly asideId: string | null
  /** Whether the newest version can be read. Until then the person's own is not deleted. */
  readonly readNewer: () => Promise<boolean>
  readonly onKept: () => unknown
  readonly onNewer: () => unknown
}

/** The choice between the person's version and the newer one. It goes into the controls of a `NoticeBox`. */
export function Choice({ place, mine, asideId, readNewer, onKept, onNewer }: Props) {
  const [isSure, setSure] = useState(false)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)

  async function run(action: () => Promise<boolean> | undefined, onDone: () => unknown, failure: string) {
    setError(null)
    setBusy(true)
    const isDone = await action()
    setBusy(false)
    if (isDone) return (await onDone()) !== false
    setError(failure)
    return false
  }
  const keep = () => run(() => savesOf(place)?.keepMine(place, mine, asideId), onKept, COPY.keepFailed)
  const takeNewer = () => run(readNewer, onNewer, COPY.readFailed)
  function choose({ currentTarget }: MouseEvent) {
    const choosing = isSure ? takeNewer() : keep()
    // After the two other choices, the editor stays.
    if (isSure === (asideId === null)) void writeOn(place, currentTarget, choosing)
  }

  // Both pairs are the same two buttons, so the focus stays on the harmless one.
  return (
    <>
      <UnsavedVersion text={mine} isBeingDeleted={isSure} />
      <Button variant={isSure ? 'delete' : 'primary'} size="small" busy={busy} onClick={choose}>
        {isSure ? COPY.deleteMine : COPY.keepMine}
      </Button>
      <Button
        variant="secondary"
        size="small"
        disabled={busy}
        onClick={() => {
          setError(null)
          setSure(!isSure)
        }}
      >
        {isSure ? COPY.goBack : COPY.useNewer}
      </Button>
      <CopyTextButton text={mine} />
      {error && (
        <div className="w-full">
          <FormError>{error}</FormError>
        </div>
      )}
    </>
  )
}
