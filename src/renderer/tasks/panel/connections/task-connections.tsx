/*
 * Shows a task's lists, links and followers as three sections of chips, with controls to add and
 * remove them. Each section reads its own data through useTaskPart, and Part draws the states of
 * that read in the same way for all three. Their changes go through one `write` function in
 * TaskConnections, which waits for the answer, keeps the single failure line below the sections
 * and then has the section read again. Nothing is changed on screen ahead of the server: a chip
 * comes or goes with the new read.
 */
import { type ReactNode, useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import type { LinkKind } from '../../../../bridge/tasks/task-connections'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { PersonFace } from '../../common/person-face'
import { TaskIcon, type TaskIconName } from '../../common/task-icon'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { logged } from '../../edits/save-failure'
import { CutText } from '../../pickers/picker-list'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { viewOnlyUnless } from '../panel-parts'
import { CHIP_ROW_CLASS, Chip, ChipButton, ChipRemove, PanelSection, ReadFailed, StatusLine } from '../section-parts'
import { type PartState, useTaskPart } from '../use-task-part'
import { ListPicker, PersonPicker, TaskLinkPicker } from './connection-pickers'
import { CONNECTIONS_COPY, type ConnectionRefusal, connectionNotDone, LINK_KIND_LABELS } from './connections-copy'

/**
 * Links are grouped in this order, and within a kind they keep the order in which they were read.
 * Related A, blocks B, blocked-by C and blocks D show as C, B, D, A. A kind that isn't listed here
 * wouldn't be shown.
 */
const KIND_ORDER: readonly LinkKind[] = ['blocked-by', 'blocks', 'related']

type TaskConnectionsProps = {
  readonly taskId: string
  readonly canEdit: boolean
  /** Where a task to link is searched. */
  readonly spaceId: string | null
  /**
   * The user whom the Follow button adds or removes.
   */
  readonly userId: string
  /** Those who can be made followers. */
  readonly people: readonly TaskPerson[]
  /** After each write on the task's lists, whatever its outcome. */
  readonly onChanged: () => void
}

/** `readAgain` calls back once what the server holds is shown. */
type Write = (
  request: Promise<{ readonly status: 'ok' } | ConnectionRefusal>,
  readAgain: (then: () => void) => void,
) => void
type ConnectionProps = TaskConnectionsProps & { readonly write: Write }

/** The task's lists, links and followers. Each reads for itself, and reads again after each of its writes. */
export function TaskConnections(props: TaskConnectionsProps) {
  // An object and not a plain string, so that two failures with the same text can still be told
  // apart by identity.
  const [failure, setFailure] = useState<{ readonly text: string } | null>(null)
  const sayIfGone = useSayIfGone()
  // The request is already under way when it arrives here. `failure` is the one that was shown
  // when the write began: a success clears that one, but a failure that another write has set
  // meanwhile is a different object and is kept.
  const write: Write = async (request, readAgain) => {
    beginUndoableChange()
    const answer = await request.catch(logged('tasks.connection_not_saved'))
    // One that has come since belongs to another change, and stays.
    if (answer.status === 'ok') setFailure((shown) => (shown === failure ? null : shown))
    else {
      const text = connectionNotDone(answer)
      setFailure({ text })
      sayIfGone(text)
    }
    // Runs after success and failure alike, since even a refused change can mean that the section
    // is out of date. Once the new read is shown, "not known" has been answered and goes; a
    // definite refusal stays to be read.
    readAgain(() => setFailure((shown) => (shown?.text === NOT_KNOWN ? null : shown)))
  }
  return (
    <div className="grid grid-cols-1 gap-3 empty:hidden">
      <ListsPart {...props} write={write} />
      <LinksPart {...props} write={write} />
      <FollowersPart {...props} write={write} />
      {failure && <StatusLine isError>{failure.text}</StatusLine>}
    </div>
  )
}

type PartProps<Data> = {
  readonly id: string
  readonly icon: TaskIconName
  readonly heading: string
  readonly state: PartState<Data>
  readonly reload: () => void
  /**
   * Called only once the data is there, so the sections don't have to deal with missing data.
   */
  readonly children: (data: Data) => ReactNode
}

/**
 * What is left in `section` is the id, icon and heading. The callers spread the result of
 * useTaskPart into the props, which supplies `state` and `reload`.
 */
function Part<Data>({ state, reload, children, ...section }: PartProps<Data>) {
  // Hides the whole section, heading included. If all three are hidden and there is no failure,
  // the wrapper in TaskConnections has no children and its empty:hidden removes it too.
  if (state.status === 'not-available') return null
  return (
    <PanelSection {...section}>
      {state.status === 'loading' && <StatusLine>{CONNECTIONS_COPY.loading}</StatusLine>}
      {state.status === 'failed' && <ReadFailed copy={CONNECTIONS_COPY} onRetry={reload} />}
      {state.status === 'ready' && <div className={CHIP_ROW_CLASS}>{children(state.data)}</div>}
    </PanelSection>
  )
}

/**
 * The home list comes first and has no remove button; only the other lists can be taken away. Both
 * kinds are passed to the picker as taken, so neither is offered again.
 */
function ListsPart({ taskId, canEdit, onChanged, write }: ConnectionProps) {
  const read = useTaskPart(taskId, vemra.tasks.taskLists)
  const { card, close, triggerProps } = useOpenMenu<'list'>()
  const viewOnly = viewOnlyUnless(canEdit)
  const icon = <TaskIcon name="treeList" className="size-3.5 text-muted" />
  // Lists need more than a reload, because the owner of this panel is told as well. onChanged is
  // called right away and doesn't wait for the new read, whereas `then` is left to reload.
  function afterWrite(then: () => void) {
    read.reload(then)
    onChanged()
  }
  return (
    <Part id={`lists-${taskId}`} icon="layers" heading={CONNECTIONS_COPY.lists} {...read}>
      {({ home, others }) => (
        <>
          {home && (
            <Chip tip={[home.spaceName, home.folderName, home.listName].filter(Boolean).join(' › ')}>
              {icon}
              <span className="truncate">{home.listName}</span>
              <span className="text-muted">{CONNECTIONS_COPY.home}</span>
            </Chip>
          )}
          {others.map(({ listId, name }) => (
            <Chip key={listId}>
              {icon}
              <CutText>{name}</CutText>
              <ChipRemove
                label={CONNECTIONS_COPY.removeFromList(name)}
                disabledReason={viewOnly}
                onRemove={() => write(vemra.tasks.removeFromList(taskId, listId), afterWrite)}
              />
            </Chip>
          ))}
          <ChipButton icon="plus" disabledReason={viewOnly} {...triggerProps('list')}>
            {CONNECTIONS_COPY.addToList}
          </ChipButton>
          {card && (
            <ListPicker
              {...card}
              taskId={taskId}
              taken={[...(home ? [home] : []), ...others].map(({ listId }) => listId)}
              onPick={(listId) => {
                // Closed before the write, so the card doesn't wait for the answer. A failure
                // shows below the sections instead.
                close()
                write(vemra.tasks.addToList(taskId, listId), afterWrite)
              }}
            />
          )}
        </>
      )}
    </Part>
  )
}

function LinksPart({ taskId, canEdit, spaceId, write }: ConnectionProps) {
  const read = useTaskPart(taskId, vemra.tasks.links)
  const { card, close, triggerProps } = useOpenMenu<'link'>()
  const viewOnly = viewOnlyUnless(canEdit)
  // View-only is the stronger reason and is given first. A missing space stops only new links,
  // which need a space to search in; an existing link can still be removed, as its button is
  // disabled by viewOnly alone.
  const linkingOff = viewOnly ?? (spaceId === null ? CONNECTIONS_COPY.linkNoSpace : null)
  return (
    <Part id={`links-${taskId}`} icon="link" heading={CONNECTIONS_COPY.related} {...read}>
      {(links) => (
        <>
          {KIND_ORDER.flatMap((kind) => links.filter((link) => link.kind === kind)).map(({ id, kind, other }) => {
            const title = other?.title ?? CONNECTIONS_COPY.hiddenTask
            return (
              <Chip key={id}>
                <span className={kind === 'blocked-by' ? 'shrink-0 text-warning' : 'shrink-0 text-secondary'}>
                  {LINK_KIND_LABELS[kind]}
                </span>{' '}
                {other && <span className="shrink-0 text-muted tabular-nums">{other.key}</span>}{' '}
                <CutText className={other ? '' : 'text-muted'}>{title}</CutText>
                <ChipRemove
                  label={CONNECTIONS_COPY.removeLink(title)}
                  tip={linkingOff}
                  disabledReason={viewOnly}
                  onRemove={() => write(vemra.tasks.removeLink(taskId, id), read.reload)}
                />
              </Chip>
            )
          })}
          <ChipButton className="first:-ml-2.75" icon="link" disabledReason={linkingOff} {...triggerProps('link')}>
            {CONNECTIONS_COPY.linkTask}
          </ChipButton>
          {card && spaceId !== null && (
            <TaskLinkPicker
              {...card}
              taskId={taskId}
              spaceId={spaceId}
              linked={links.flatMap(({ other }) => other?.id ?? [])}
              onPick={(otherId, kind) => {
                // The picker's own text and chosen kind go with it, so the next one starts again
                // from 'related'.
                close()
                write(vemra.tasks.addLink(taskId, otherId, kind), read.reload)
              }}
            />
          )}
        </>
      )}
    </Part>
  )
}

function FollowersPart({ taskId, canEdit, userId, people, write }: ConnectionProps) {
  const read = useTaskPart(taskId, vemra.tasks.followers)
  const { card, close, triggerProps } = useOpenMenu<'follower'>()
  const viewOnly = viewOnlyUnless(canEdit)
  // One call serves both the Follow button, with the user's own id, and the picker, with somebody
  // else's.
  const follow = (id: string) => write(vemra.tasks.follow(taskId, id), read.reload)
  const unfollow = (id: string) => write(vemra.tasks.unfollow(taskId, id), read.reload)
  return (
    <Part id={`followers-${taskId}`} icon="person" heading={CONNECTIONS_COPY.followers} {...read}>
      {(followers) => {
        // Ids are compared without regard to case, so a follower 'AB1' and a person 'ab1' count as
        // the same. An exact comparison would offer that person again and show Follow to somebody
        // who already follows.
        const follows = (id: string) => followers.some((one) => one.userId.toLowerCase() === id.toLowerCase())
        // When nobody is left, the "Add follower" button is disabled and says so, unless view-only
        // is already the reason.
        const addable = people.filter(({ id }) => !follows(id))
        return (
          <>
            {followers.length === 0 && <span className="text-muted">{CONNECTIONS_COPY.noFollowers}</span>}
            {followers.map(({ userId: id, name }) => (
              <Chip key={id}>
                <PersonFace person={{ id, name }} people={people} size={18} />
                <CutText>{name}</CutText>
                <ChipRemove
                  label={CONNECTIONS_COPY.removeFollower(name)}
                  disabledReason={viewOnly}
                  onRemove={() => unfollow(id)}
                />
              </Chip>
            ))}
            <div className="-ml-2.75 flex w-full">
              <ChipButton
                icon="bell"
                disabledReason={viewOnly}
                onClick={() => (follows(userId) ? unfollow : follow)(userId)}
              >
                {follows(userId) ? CONNECTIONS_COPY.unfollow : CONNECTIONS_COPY.follow}
              </ChipButton>
              <ChipButton
                icon="plus"
                disabledReason={viewOnly ?? (addable.length === 0 ? CONNECTIONS_COPY.nobodyToAdd : null)}
                {...triggerProps('follower')}
              >
                {CONNECTIONS_COPY.addFollower}
              </ChipButton>
            </div>
            {card && (
              <PersonPicker
                {...card}
                label={CONNECTIONS_COPY.addFollower}
                people={addable}
                onPick={(id) => {
                  close()
                  follow(id)
                }}
              />
            )}
          </>
        )
      }}
    </Part>
  )
}
