/*
 * Lists whom a task is shared with in a dialog, and adds or removes single shares. Additions by
 * email, person or list and removals all pass through one function, which sends them in turn,
 * words the outcome and has the list read again. What the list shows therefore comes from that
 * read and not from the answer to the write. The state of the public link is the exception: it is
 * known only from such answers, and is forgotten when one leaves open what happened.
 */
import { useId, useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import type { TaskShareChange, TaskShareEntry } from '../../../../bridge/tasks/task-connections'
import { Button } from '../../../shared/controls/button'
import { IconButton } from '../../../shared/controls/icon-button'
import { isFirstClick } from '../../../shared/controls/is-first-click'
import { DialogContent } from '../../../shared/overlays/dialog-content'
import { ModalDialog } from '../../../shared/overlays/modal-dialog'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { TaskIcon } from '../../common/task-icon'
import { useRequestInTurn } from '../../common/use-in-turn'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { logged, mayBeDone } from '../../edits/save-failure'
import { CutText } from '../../pickers/picker-list'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { EmailForm } from '../../share/share-fields'
import { focusSection, ReadFailed, StatusLine } from '../section-parts'
import { useTaskPart } from '../use-task-part'
import { PersonPicker } from './connection-pickers'
import { SHARE_COPY, type ShareRefusal, shareNotDone } from './connections-copy'

const SHARED_WORDS = { done: 'Shared.', failed: 'The task wasn’t shared. Try again.' }
/**
 * The failed words of either pair are used only for a request that threw and can't have taken
 * effect. Other failures are worded by shareNotDone.
 */
const REMOVED_WORDS = { done: SHARE_COPY.removed, failed: SHARE_COPY.notSaved }
const KIND_ICONS = { list: 'treeList', person: 'person', email: 'share' } as const

/**
 * A publicLink of null means that the answer doesn't tell, which leaves the last known state in
 * place.
 */
type ShareAnswer = { readonly status: 'ok'; readonly publicLink: boolean | null } | ShareRefusal

type SheetProps = {
  readonly taskId: string
  readonly people: readonly TaskPerson[]
  /** The task's list, if the panel knows it. */
  readonly list: { readonly id: string; readonly name: string } | null
  readonly onClose: () => void
}

/** Each opening starts afresh: the dialog renders its body only while it is open. */
export function TaskShareSheet({ open, ...sheet }: SheetProps & { readonly open: boolean }) {
  const titleId = useId()
  return (
    <ModalDialog open={open} labelledBy={titleId} onRequestClose={sheet.onClose}>
      <SheetBody titleId={titleId} {...sheet} />
    </ModalDialog>
  )
}

function SheetBody({ titleId, taskId, people, list, onClose }: SheetProps & { readonly titleId: string }) {
  const { state, reload } = useTaskPart(taskId, vemra.tasks.shares)
  const inTurn = useRequestInTurn()
  const [outcome, setOutcome] = useState<{ readonly text: string; readonly isError: boolean } | null>(null)
  /** Only the answer to a write tells. */
  const [isPublic, setPublic] = useState<boolean | null>(null)
  const { card, close, triggerProps } = useOpenMenu<'person'>()
  const sayIfGone = useSayIfGone()

  /** One change is sent after another, so that a quick second one waits its turn. */
  async function run(send: (workspaceId: string) => Promise<ShareAnswer>, words = SHARED_WORDS): Promise<boolean> {
    beginUndoableChange()
    const answer = await inTurn(send).catch(logged('tasks.share_not_saved'))
    // The outcome compared below is the one from the render in which this change was started. Say
    // two changes are started with no outcome shown and the first is refused: when the second
    // succeeds, the error is a different object from the null it started with, so it stays. An
    // error that was already there at the start gives way to the success.
    if (answer.status === 'ok') {
      if (answer.publicLink !== null) setPublic(answer.publicLink)
      // A refusal that has come since belongs to another change, and stays.
      setOutcome((shown) => (shown?.isError && shown !== outcome ? shown : { text: words.done, isError: false }))
    } else {
      const text = answer.status === 'thrown' && !mayBeDone(answer) ? words.failed : shareNotDone(answer)
      setOutcome({ text, isError: true })
      // The write may have changed the public link too, so the old statement about it can't be
      // kept. A plain refusal changed nothing and leaves it.
      if (mayBeDone(answer)) setPublic(null)
      sayIfGone(text)
    }
    // The list is read again after a failure as well, since a write without a clear answer may
    // have changed it. The callback removes the NOT_KNOWN text only, so another message that has
    // taken its place stays.
    reload(() => setOutcome((shown) => (shown?.text === NOT_KNOWN ? null : shown)))
    // The email form receives this as the result of its onSubmit. The buttons and the person
    // picker ignore it.
    return answer.status === 'ok'
  }
  // Removals don't come through here: they call run themselves, with their own words and the id of
  // the entry.
  const share = (change: TaskShareChange) => run((workspaceId) => vemra.tasks.share(taskId, change, workspaceId))

  // Empty while the list is loading and after a failed read, too. The text for a task shared with
  // nobody must therefore check for ready as well as for the length.
  const shares = state.status === 'ready' ? state.data : []
  // The name in an entry is used for people and email addresses only. A list is named only if it
  // is the task's own list, whose name came in as a prop; all other lists get the same general
  // words.
  function nameOf({ kind, name, listId }: TaskShareEntry): string {
    if (kind !== 'list') return name ?? PANEL_COPY.someone
    return list && list.id === listId ? SHARE_COPY.everybodyIn(list.name) : SHARE_COPY.anotherList
  }

  return (
    <DialogContent
      isForm
      titleId={titleId}
      title={SHARE_COPY.title}
      text={state.status === 'not-available' ? SHARE_COPY.notAvailable : SHARE_COPY.text}
      actions={
        <Button variant="secondary" size="bar" onClick={onClose}>
          {SHARE_COPY.done}
        </Button>
      }
    >
      {state.status !== 'not-available' && (
        <section aria-label={SHARE_COPY.sharedWith} tabIndex={-1} className="grid grid-cols-1 gap-3 outline-hidden">
          <EmailForm
            label={SHARE_COPY.email}
            submitLabel={SHARE_COPY.share}
            variant="primary"
            takesFocus
            onSubmit={(sharedWithEmail) => share({ sharedWithEmail })}
          />
          <div className="flex flex-wrap gap-2">
            <Button
              variant="secondary"
              size="bar"
              disabledReason={people.length === 0 ? SHARE_COPY.nobodyToAdd : null}
              {...triggerProps('person')}
            >
              <TaskIcon name="person" />
              {SHARE_COPY.addPerson}
            </Button>
            {list && !shares.some(({ listId }) => listId === list.id) && (
              <Button
                variant="secondary"
                size="bar"
                className="max-w-full"
                onClick={(event) => {
                  // This button disappears once its list is among the shares, and would take the
                  // focus with it. So the focus is moved before the change is sent.
                  focusSection(event)
                  void share({ sharedWithListId: list.id })
                }}
              >
                <TaskIcon name="treeList" />
                <CutText>{SHARE_COPY.addList(list.name)}</CutText>
              </Button>
            )}
          </div>
          {card && (
            <PersonPicker
              {...card}
              label={SHARE_COPY.addPerson}
              people={people}
              onPick={(sharedWithUserId) => {
                // The picker closes at once and doesn't wait for the answer, which appears in the
                // status line of the sheet.
                close()
                void share({ sharedWithUserId })
              }}
            />
          )}

          <div className="mt-2">
            <h3 className="type-strong">{SHARE_COPY.sharedWith}</h3>
            {state.status === 'loading' && <StatusLine>{SHARE_COPY.loading}</StatusLine>}
            {state.status === 'failed' && <ReadFailed copy={SHARE_COPY} onRetry={reload} />}
            {state.status === 'ready' && shares.length === 0 && <p className="py-1 text-muted">{SHARE_COPY.nobody}</p>}
            <ul className="empty:hidden">
              {shares.map((entry) => (
                <li key={entry.id} className="flex min-h-9 items-center gap-2">
                  <TaskIcon name={KIND_ICONS[entry.kind]} className="size-4 text-muted" />
                  <CutText className="grow">{nameOf(entry)}</CutText>
                  <IconButton
                    label={SHARE_COPY.remove(nameOf(entry))}
                    onClick={(event) => {
                      // When a row goes, the next one moves up under the pointer. Without this
                      // check, the second click of a double click could remove that one too.
                      if (!isFirstClick(event)) return
                      // The row goes together with this button after the removal, so the focus
                      // can't stay here.
                      focusSection(event)
                      void run((workspaceId) => vemra.tasks.unshare(taskId, entry.id, workspaceId), REMOVED_WORDS)
                    }}
                  >
                    <TaskIcon name="close" />
                  </IconButton>
                </li>
              ))}
            </ul>
          </div>
          {isPublic !== null && (
            <p className="flex items-center gap-2 rounded-card bg-subtle px-3 py-2 text-secondary">
              <TaskIcon name="link" />
              {isPublic ? SHARE_COPY.publicOn : SHARE_COPY.publicOff}
            </p>
          )}
          {outcome && <StatusLine isError={outcome.isError}>{outcome.text}</StatusLine>}
        </section>
      )}
    </DialogContent>
  )
}
