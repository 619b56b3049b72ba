/*
 * Draws one learned fact, either as text with its review buttons or as a form to correct it.
 * Approving, rejecting and restoring go out through callbacks with the fact's id, and the card
 * changes when the parent passes new props. Text typed in the form is written to the shared
 * `drafts` under that id, and a card that mounts with a draft opens straight into the form.
 * Closing the form removes the draft.
 */
import { type MouseEvent, memo, useId } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { passFocusOn } from '../../../renderer/shared/focus/pass-focus-on'
import { DateLabel } from '../../kit/dates/date-label'
import { useInlineForm } from '../use-inline-form'
import { FactForm } from './fact-forms'
import type { Learning } from './learnings-api'
import { FACT_COPY, MEMORY_MANAGE_DENIED_HINT } from './memory-copy'
import type { FactDrafts } from './use-fact-drafts'

type Props = {
  readonly fact: Learning
  readonly busy: boolean
  readonly canManageMemory: boolean
  /** They also outlast a card that is scrolled out of the list or filtered away. */
  readonly drafts: FactDrafts
  readonly onApprove: (id: string) => void
  readonly onReject: (id: string) => void
  readonly onRestore: (id: string) => void
  readonly onSaveEdit: (id: string, content: string) => Promise<boolean>
}

/** Memoised, since the list renders with every step of a scroll. */
export const CortexMemoryFactCard = memo(function CortexMemoryFactCard({
  fact,
  busy,
  canManageMemory,
  drafts,
  onApprove,
  onReject,
  onRestore,
  onSaveEdit,
}: Props) {
  // A card that was unmounted halfway through an edit opens its form again when it comes back,
  // filled with the draft.
  const form = useInlineForm({ startsOpen: drafts.has(fact.id) })
  const contentId = useId()
  const { id, content, reviewStatus, provenance, channelId } = fact
  // Shared by the four buttons. `aria-describedby` ties them to the fact's text, since a label
  // like the one for rejecting doesn't say which fact it is about.
  const action = {
    size: 'small',
    'aria-describedby': contentId,
    disabled: busy,
    disabledReason: canManageMemory ? null : MEMORY_MANAGE_DENIED_HINT,
  } as const

  /** A reviewed card leaves the list, so the second click of a double click would land on the next one. */
  const review = (send: (id: string) => void) => (event: MouseEvent) => {
    // `detail` counts clicks in quick succession: 0 for a key press, 1 for a first click, 2 for
    // the second of a double click. So keyboard use and single clicks pass, and the rest are
    // dropped.
    if (event.detail <= 1) send(id)
  }

  function closeForm() {
    // A draft left behind would open the form again the next time this card mounts.
    drafts.delete(id)
    form.close()
  }

  // A rejected fact can just be restored, a pending one can be verified, rejected or edited, and
  // any other can be rejected or edited. In the form, `??` keeps a draft that was cleared to an
  // empty text instead of bringing the saved content back. A form opened from a draft doesn't take
  // the focus, so scrolling a card into view can't pull it away from where the person is.
  return (
    <div
      ref={passFocusOn}
      aria-busy={busy}
      className="my-1 flex flex-wrap items-center gap-x-6 gap-y-2 rounded-card border border-border bg-surface px-4 py-3"
    >
      {form.isOpen ? (
        <FactForm
          label={FACT_COPY.editLabel}
          submitLabel={FACT_COPY.save}
          initialText={drafts.get(id) ?? content}
          autoFocus={!drafts.has(id)}
          busy={busy}
          onSubmit={(text) => onSaveEdit(id, text)}
          onText={(text) => drafts.set(id, text)}
          onClose={closeForm}
        />
      ) : (
        <>
          <div className="min-w-56 flex-1">
            <p id={contentId} dir="auto" className="whitespace-pre-wrap wrap-anywhere">
              {content}
            </p>
            <p className="mt-0.5 text-muted type-caption">
              {provenance || channelId ? FACT_COPY.learnedIn(provenance?.label) : FACT_COPY.addedByHand}
              {' · '}
              <DateLabel iso={fact.createdAt} format="relative" />
            </p>
          </div>
          <div className="flex gap-1">
            {reviewStatus === 'rejected' ? (
              <Button {...action} variant="secondary" onClick={review(onRestore)}>
                {FACT_COPY.restore}
              </Button>
            ) : (
              <>
                {reviewStatus === 'pending' && (
                  <Button {...action} variant="secondary" onClick={review(onApprove)}>
                    {FACT_COPY.verify}
                  </Button>
                )}
                <Button {...action} variant="quiet" onClick={review(onReject)}>
                  {FACT_COPY.reject}
                </Button>
                <Button {...action} variant="quiet" ref={form.triggerRef} onClick={form.open}>
                  {FACT_COPY.edit}
                </Button>
              </>
            )}
          </div>
        </>
      )}
    </div>
  )
})
