/*
 * Draws one comment of the conversation: a face, a line with name, age and pin mark, then the body
 * and its reactions. The data comes in through the shared context, and writes go back out through
 * its model. The only state held here is whether the comment is being edited. The toolbar switches
 * that on, and a saved or cancelled edit switches it off. While it is on, a composer stands in for
 * the body and the toolbar is gone.
 */
import { useRef, useState } from 'react'
import type { TaskComment } from '../../../../bridge/tasks/task-conversation'
import { Pill } from '../../../shared/controls/pill'
import { cx } from '../../../shared/cx'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from '../../../shared/faces/face-sizes'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { PersonFace } from '../../common/person-face'
import { TaskIcon } from '../../common/task-icon'
import { CutText } from '../../pickers/picker-list'
import { Age } from '../age'
import { CommentBody } from './comment-body'
import { CommentComposer } from './comment-composer'
import { CommentToolbar, type ConversationAbilities } from './comment-toolbar'
import { CONVERSATION_COPY, isReaction, reactionSays } from './conversation-copy'
import { isOwn, type ShownAuthor } from './conversation-text'
import type { TaskConversationModel } from './use-task-conversation'

/** What all comments of a stream share. */
export type CommentContext = {
  readonly taskId: string
  readonly userId: string
  readonly model: TaskConversationModel
  readonly abilities: ConversationAbilities
  /**
   * Yields the name to show and, through a null `id`, whether there is a face to look up.
   * CommentEntry calls it on each render, so a changed context shows up at once.
   */
  readonly authorOf: (comment: TaskComment) => ShownAuthor
  readonly now: number
}

type CommentEntryProps = {
  readonly comment: TaskComment
  readonly pinned: boolean
  readonly context: CommentContext
  /** A reply has none: every reply answers its thread's top comment. */
  readonly onReply?: () => void
}

/**
 * Whether `onReply` is given is the sole sign of a comment's place in its thread. It sets the face
 * size here, and the toolbar reads it again to decide on the pin and reply actions.
 */
export function CommentEntry({ comment, pinned, context, onReply }: CommentEntryProps) {
  const { taskId, userId, model, abilities, now } = context
  const [editing, setEditing] = useState(false)
  const ref = useRef<HTMLElement>(null)
  const { id, name, agent } = context.authorOf(comment)
  const own = isOwn(comment, userId)
  // A top comment gets a 28 pixel face key and a reply 22. Both must be keys that FACE_SIZES
  // knows, since Initial looks its classes up there.
  const faceSize = onReply ? 28 : 22

  // Focus moves to the article before the composer is taken away, because removing the focused
  // element would drop the keyboard's place in the page. It moves only if the keyboard is still in
  // this comment, so somebody who has gone elsewhere isn't pulled back. The article can take focus
  // because of its tabIndex of -1, which keeps it out of the Tab order.
  function stopEditing() {
    if (keyboardStillIn(ref.current)) ref.current?.focus({ preventScroll: true })
    setEditing(false)
  }
  // Closes the composer only when the model reports success. After a failure the composer stays
  // mounted with what was typed, and the result is handed back to it.
  async function save(body: string) {
    const isSaved = await model.edit(comment.id, body)
    if (isSaved) stopEditing()
    return isSaved
  }

  return (
    <article
      ref={ref}
      id={`comment-${comment.id}`}
      data-comment={comment.id}
      tabIndex={-1}
      className={cx(
        'group/comment relative flex items-start gap-2.5 rounded-card p-2 -outline-offset-2',
        agent && 'tone-green *:[--pill-ground:var(--surface)]',
        pinned && 'bg-subtle',
      )}
    >
      {id === null ? (
        <Initial name={name} size={faceSize} />
      ) : (
        <PersonFace
          person={{ id, name, agent: agent ? { picture: null } : undefined }}
          people={model.roster.people}
          size={faceSize}
        />
      )}
      <div className="grid min-w-0 grow grid-cols-1 gap-0.5 text-primary">
        <div className="flex min-h-5.5 items-center gap-2 whitespace-nowrap">
          <CutText className="type-strong">{name}</CutText>
          {agent && <span className="text-success type-caption">{CONVERSATION_COPY.agentUpdate}</span>}
          <Age at={comment.at} now={now} />
          {pinned && (
            <Pill tone="gray">
              <TaskIcon name="pin" />
              {CONVERSATION_COPY.pinned}
            </Pill>
          )}
        </div>
        {editing ? (
          <CommentComposer
            label={CONVERSATION_COPY.editLabel}
            initial={comment.body}
            submitLabel={CONVERSATION_COPY.save}
            roster={model.roster}
            onSubmit={save}
            onCancel={stopEditing}
            addPicture={model.addPicture}
            autoFocus
          />
        ) : (
          <CommentBody body={comment.body} taskId={taskId} />
        )}
        {abilities.reactions && <Reactions comment={comment} model={model} canReact={abilities.canWrite} />}
      </div>
      {!editing && (
        <CommentToolbar {...{ comment, pinned, own, model, abilities, onReply }} onEdit={() => setEditing(true)} />
      )}
    </article>
  )
}

/** The face of somebody who has no account here. */
export function Initial({ name, size }: { name: string; size: FaceSize }) {
  // Spreading the name splits it by code point, so a first character outside the basic plane isn't
  // cut in half. "Automation" gives "A". An empty name gives undefined, and React then leaves the
  // attribute out. CSS draws the letter from the attribute, and the name beside the face is what a
  // screen reader gets.
  return (
    <span
      aria-hidden
      data-initial={[...name][0]}
      className={cx(INITIALS_CLASS, FACE_SIZES[size], 'rounded-full tone-gray before:content-[attr(data-initial)]')}
    />
  )
}

type ReactionsProps = { comment: TaskComment; model: TaskConversationModel; canReact: boolean }

/**
 * Counts stay visible to people who can't write, but their buttons are disabled. An emoji outside
 * the known set is also shown with its count and can't be pressed. A click passes on only the
 * comment and the emoji, not `mine`.
 */
function Reactions({ comment, model, canReact }: ReactionsProps) {
  const groups = model.reactionsOf(comment.id)
  // Without this, a comment with no reactions would still get an empty row with its top margin.
  if (groups.length === 0) return null
  return (
    <div className="mt-1 flex flex-wrap gap-1">
      {groups.map(({ emoji, count, mine }) => (
        <button
          key={emoji}
          type="button"
          aria-pressed={mine}
          aria-label={reactionSays(emoji, count, mine)}
          disabled={!canReact || !isReaction(emoji)}
          onClick={() => model.react(comment.id, emoji)}
          className={cx(
            'touch-target flex min-h-6 items-center gap-1 rounded-full border px-2 tabular-nums transition-colors duration-80 type-caption unusable:cursor-not-allowed',
            mine ? 'border-accent tone-green' : 'border-border bg-surface text-secondary usable:hover:bg-subtle',
          )}
        >
          <span aria-hidden>{emoji}</span>
          {count}
        </button>
      ))}
    </div>
  )
}
