/*
 * Shows who a task is assigned to and lets the row change it through a picker. The task holds a
 * user id and an agent id; facesOf turns them into faces by looking them up in the options, and
 * the faces then feed the avatars, the tooltip and the accessible name. Two row looks share this
 * path: V9 adds the first name and a count, the other shows avatars alone. A read-only row gets
 * the same faces without a button or picker.
 */
import { CircleUserRound } from 'lucide-react'
import { useRef, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { FACE_RING } from '../../renderer/shared/faces/person-mark'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { getAgentAvatarSrc } from '../kit/faces/agent-avatars'
import { type AssigneePatch, AssigneePicker } from './assignee-picker'
import type { PersonOption } from './person-picker'
import { ReadOnlyFace } from './read-only-face'
import { useRowReadOnly, useTaskRowV9 } from './row-look'
import { XeluAvatar } from './xelu-avatar'

/**
 * Also compared with `displayName` in the editor, so a caller's word for no assignee has to be
 * this exact text.
 */
export const UNASSIGNED_LABEL = 'Unassigned'
const ASSIGNEE_COPY = {
  assign: (title: string) => `Assign ${title}`,
  change: (names: string) => `Assignee: ${names}. Edit`,
  picker: 'Pick assignee',
}

/**
 * `agent` picks the rounded square instead of the circle for the frame around the avatar.
 */
export type AssigneeFace = {
  readonly name: string
  readonly imageUrl: string | null
  readonly userId?: string
  readonly agent?: boolean
}
type FacesProps = { readonly assignees: readonly AssigneeFace[] }

export function XeluAssigneeCell({ assignees }: FacesProps) {
  // Nobody assigned still needs something to see and press, so an outline icon takes the place of
  // the avatars.
  if (assignees.length === 0) {
    return <StripIcon icon={CircleUserRound} size={24} strokeWidth={1.25} className="shrink-0 text-muted" />
  }
  return (
    <span className="flex shrink-0 -space-x-1.5">
      {assignees.map((face, index) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: two of them may have one name.
          key={index}
          className={cx('flex', face.agent ? 'rounded-control' : 'rounded-full', assignees.length > 1 && FACE_RING)}
        >
          <XeluAvatar {...face} />
        </span>
      ))}
    </span>
  )
}

/**
 * Names the first assignee and counts the rest: a user “Ada” with one agent reads “Ada +1”.
 * Without assignees it draws nothing, not even the outline icon.
 */
function XeluAssigneeNameFace({ assignees }: FacesProps) {
  const [first, ...others] = assignees
  if (!first) return null
  return (
    <>
      <XeluAssigneeCell assignees={assignees} />
      <span dir="auto" data-assignee-name="" className="truncate">
        {first.name}
        {others.length > 0 && ` +${others.length}`}
      </span>
    </>
  )
}

/**
 * Avatars alone show no name, so outside V9 the names are added for screen readers. With no
 * assignees the joined text is empty and that element is left out.
 */
function XeluAssigneeReadOnly({ assignees }: FacesProps) {
  const isV9 = useTaskRowV9()
  const names = namesOf(assignees)
  return (
    <ReadOnlyFace kind="assignee" tip={names}>
      {isV9 ? <XeluAssigneeNameFace assignees={assignees} /> : <XeluAssigneeCell assignees={assignees} />}
      {!isV9 && names && <span className="sr-only">{names}</span>}
    </ReadOnlyFace>
  )
}

type XeluAssigneeEditorProps = {
  readonly task: AssigneePatch & { readonly id: string; readonly title: string }
  /** The assignee's name, or the word for none. */
  readonly displayName: string
  readonly userOptions: readonly PersonOption[]
  readonly agentOptions: readonly PersonOption[]
  readonly onCommit: (patch: AssigneePatch) => void
}

export function XeluAssigneeEditor(props: XeluAssigneeEditorProps) {
  const { task, displayName, userOptions, agentOptions, onCommit } = props
  const triggerRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const isV9 = useTaskRowV9()
  const isReadOnly = useRowReadOnly()

  const assignees = facesOf(props)
  // Comes after the hooks, so their order stays the same when the row switches between read-only
  // and editable.
  if (isReadOnly) return <XeluAssigneeReadOnly assignees={assignees} />

  const shownName = displayName.trim()
  // Judged by the name and not by the ids. It decides between the “Assign” and the “Edit” wording,
  // while the avatars follow the ids.
  const isUnassigned = shownName === '' || shownName === UNASSIGNED_LABEL
  const names = namesOf(assignees)
  function close() {
    setOpen(false)
    // The picker has taken the focus, and without this a keyboard user would lose their place.
    // preventScroll keeps the list from jumping.
    triggerRef.current?.focus({ preventScroll: true })
  }
  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        aria-label={isUnassigned ? ASSIGNEE_COPY.assign(task.title) : ASSIGNEE_COPY.change(names)}
        data-tip={isUnassigned ? UNASSIGNED_LABEL : names}
        data-testid={`task-row-assignee-trigger-${task.id}`}
        onClick={(event) => {
          // Keeps the press from also reaching click handlers of the row around the button.
          event.stopPropagation()
          if (isOpen) close()
          else setOpen(true)
        }}
        className="inline-flex align-middle min-h-7 min-w-7 max-w-full items-center gap-2 rounded-control -outline-offset-2"
      >
        {isV9 ? <XeluAssigneeNameFace assignees={assignees} /> : <XeluAssigneeCell assignees={assignees} />}
      </button>
      <AssigneePicker
        anchorRef={triggerRef}
        open={isOpen}
        onClose={close}
        assigned={task}
        users={userOptions}
        agents={agentOptions}
        onChange={onCommit}
        ariaLabel={ASSIGNEE_COPY.picker}
        testIdPrefix={`task-row-assignee-${task.id}`}
      />
    </>
  )
}

/**
 * Gives no face, one or two, the user before the agent. That order decides whose name V9 shows. An
 * id that is null or empty adds nothing.
 */
function facesOf({ task, displayName, userOptions, agentOptions }: XeluAssigneeEditorProps): AssigneeFace[] {
  const { assigneeUserId: userId, assigneeAgentId: agentId } = task
  const faces: AssigneeFace[] = []
  if (userId) {
    const user = userOptions.find(({ id }) => id === userId)
    // Someone missing from the options still gets a face, with `displayName` as the name and no
    // picture.
    faces.push({ name: user?.label ?? displayName, imageUrl: user?.avatarUrl ?? null, userId })
  }
  if (agentId) {
    const agent = agentOptions.find(({ id }) => id === agentId)
    // Called even for an agent missing from the options, with just the id to go by.
    const imageUrl = getAgentAvatarSrc({ customAvatarUrl: agent?.avatarUrl, id: agentId })
    faces.push({ name: agent?.label ?? displayName, imageUrl, agent: true })
  }
  return faces
}

/**
 * Gives one text for the tooltip and the labels, in the order of the faces, such as “Ada, Helper”.
 */
const namesOf = (assignees: readonly AssigneeFace[]) => assignees.map(({ name }) => name).join(', ')
