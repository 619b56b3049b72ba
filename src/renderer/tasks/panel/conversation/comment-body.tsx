/*
 * Renders the stored text of a comment as plain text, mentions, links and pictures. The body is
 * split into parts, and each part is drawn by its kind. A picture is named in the body only by its
 * file, so it is fetched through the bridge and passes from loading to ready or missing.
 */
import { memo } from 'react'
import { useRead } from '../../../shared/reads/use-read'
import { Bone } from '../../../shared/states/skeleton'
import { type CommentPart, commentParts } from './comment-format'
import { CONVERSATION_COPY } from './conversation-copy'

/** Every state of a picture is this high, so that nothing jumps when it arrives. */
const PICTURE_BOX = 'my-1.5 h-40 max-w-full rounded-card'
/**
 * One value serves for a refused read, an answer without a picture and a rejected request, as all
 * three look the same to the reader.
 */
const MISSING = { status: 'missing' } as const

type PictureState = typeof MISSING | { readonly status: 'ready'; readonly picture: string }

/**
 * Both props are strings, so memo compares them by value and the body is split again only when the
 * text or the task changes.
 */
export const CommentBody = memo(function CommentBody({ body, taskId }: { body: string; taskId: string }) {
  return (
    <div dir="auto" className="select-text whitespace-pre-wrap wrap-anywhere">
      {commentParts(body, taskId).map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a part is nothing but its place in the text.
        <BodyPart key={index} part={part} taskId={taskId} />
      ))}
    </div>
  )
})

function BodyPart({ part, taskId }: { part: CommentPart; taskId: string }) {
  switch (part.kind) {
    case 'text':
      return part.text
    case 'mention':
      return (
        <span dir="auto" className="rounded-tick box-decoration-clone px-1 py-px tone-blue">
          @{part.name}
        </span>
      )
    case 'picture':
      return <CommentPicture taskId={taskId} file={part.file} alt={part.alt} />
    // The tip shows where the link leads, but only if its text doesn't already say so.
    case 'link':
      return (
        <a
          href={part.href}
          target="_blank"
          rel="noreferrer noopener"
          data-tip={part.text === part.href ? undefined : part.href}
          className="text-accent underline underline-offset-2 hover:text-primary"
        >
          {part.text}
        </a>
      )
  }
}

function CommentPicture({ taskId, file, alt }: { taskId: string; file: string; alt: string }) {
  // An alt text of nothing but spaces counts as none and gets the general label.
  const label = alt.trim() || CONVERSATION_COPY.picture
  const { state } = useRead<PictureState>({
    key: `${taskId}/${file}`,
    async read() {
      const answer = await vemra.tasks.commentPicture(taskId, file)
      return answer.status === 'ok' && answer.picture ? { status: 'ready', picture: answer.picture } : MISSING
    },
    rejected: MISSING,
    logName: 'tasks.comment_picture_unread',
  })

  if (state.status === 'ready') {
    return <img src={state.picture} alt={label} className={`${PICTURE_BOX} border border-border object-scale-down`} />
  }
  if (state.status === 'missing') {
    return (
      <div
        className={`${PICTURE_BOX} grid w-56 place-items-center border border-edge border-dashed text-muted type-caption`}
      >
        {CONVERSATION_COPY.pictureMissing}
      </div>
    )
  }
  // While loading, the placeholder carries the same label as the picture will, so a screen reader
  // can already name it.
  return (
    <div role="img" aria-label={label} aria-busy>
      <Bone radius="none" className={`${PICTURE_BOX} w-56`} />
    </div>
  )
}
