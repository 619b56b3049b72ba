/*
 * Offers a recording started by hand, as a button that gives way to a small form. `RecordByHand`
 * holds whether the form is open and passes both pieces to its parent, which places them.
 * `ByHandOffer` starts the recording and closes itself only on success.
 */
import { type ReactNode, useId, useRef, useState } from 'react'
import { byHandMeetNote } from '../../../bridge/recorder/by-hand-meet-note'
import { BY_HAND_COPY } from '../../../bridge/recorder/recorder-copy'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { systemOf, useAppInfo } from '../../shared/reads/use-app-info'
import { useRecordByHand } from './use-record-by-hand'

type RecordByHandProps = {
  /** Places the button, and the offer that replaces it once it is pressed. */
  readonly children: (pieces: { button: ReactNode; offer: ReactNode }) => ReactNode
}

/** What a notice offers when its call itself can't be recorded. */
export function RecordByHand({ children }: RecordByHandProps) {
  const [open, setOpen] = useState(false)
  const buttonRef = useRef<HTMLButtonElement>(null)
  // The button is unmounted while the offer is open, so the ref is read through a function, once
  // the button may be back.
  function close() {
    setOpen(false)
    restoreFocus(() => buttonRef.current)
  }
  // One piece is always false, which React renders as nothing.
  return children({
    button: !open && (
      <Button ref={buttonRef} variant="secondary" size="bar" onClick={() => setOpen(true)}>
        {BY_HAND_COPY.title}
      </Button>
    ),
    offer: open && <ByHandOffer onClose={close} />,
  })
}

function ByHandOffer({ onClose }: { onClose: () => void }) {
  const id = useId()
  const system = systemOf(useAppInfo())
  const { starting, error, start } = useRecordByHand()
  // Pressing the first button removes it, so `autoFocus` takes the focus to the start button. If
  // `start` resolves to a falsy value, the offer stays open and can show the error.
  return (
    <fieldset aria-labelledby={`${id}-title`} className="mt-3 grid gap-1">
      <strong id={`${id}-title`} className="type-strong text-primary">
        {BY_HAND_COPY.title}
      </strong>
      <p id={`${id}-explanation`} className="measure">
        {BY_HAND_COPY.explanation}
      </p>
      <p className="measure">{byHandMeetNote(system)}</p>
      {error && <FormError>{error}</FormError>}
      <div className="mt-2 flex gap-2">
        <Button
          autoFocus
          size="bar"
          aria-describedby={`${id}-explanation`}
          busy={starting}
          onClick={async () => (await start()) && onClose()}
        >
          {BY_HAND_COPY.start}
        </Button>
        <Button variant="secondary" size="bar" disabled={starting} onClick={onClose}>
          {BY_HAND_COPY.cancel}
        </Button>
      </div>
    </fieldset>
  )
}
