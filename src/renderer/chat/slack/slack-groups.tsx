/*
 * Draws the two groups of a Slack picker: people as radio rows and channels as a list of buttons.
 * The caller owns the reads, the matching rows and the picked person, and the rows only report a
 * choice through `onPick`. A read first goes through `peopleLine` or `channelsLine`, which turns
 * it into one line of text or null, and `GroupLine` draws that line above the rows. The line
 * follows from the read and the rows from `found`, so the two can show together.
 */
import { useId } from 'react'
import type { SlackChannel, SlackPerson } from '../../../bridge/chat/slack-choices'
import { PersonMark } from '../../shared/faces/person-mark'
import { CallIcon } from '../../shared/icons/call-icon'
import { ListState, PickerGroup } from '../members/picker-pieces'
import { SLACK_COPY } from './slack-copy'
import { type ChannelRead, type PeopleRead, useSlackPhoto } from './slack-reads'

/** Few enough for the channels to show below them. */
const SLACK_PEOPLE_SHOWN = 5

/**
 * The negative outline offset draws the focus ring inside the row, where a clipping container
 * can't cut it off.
 */
export const SLACK_ROW_CLASS =
  'list-row flex min-h-8 w-full select-none items-center gap-2.5 rounded-control px-2 text-left -outline-offset-2 any-pointer-coarse:min-h-11'
const SMALL_LINE_CLASS = 'px-2 py-1 text-muted type-caption'

/** What a group says about its read, besides its rows. */
type Line = { readonly status: 'loading' | 'failed' | 'note'; readonly text: string }

type PeopleProps = {
  readonly read: PeopleRead
  readonly found: readonly SlackPerson[]
  /**
   * Compared with the rows by id, so a new read with new objects still leaves the right row
   * checked.
   */
  readonly picked: SlackPerson | null
  readonly onPick: (person: SlackPerson) => void
  readonly onRetry: () => void
}

export function SlackPeople({ read, found, picked, onPick, onRetry }: PeopleProps) {
  // The shared `name` of the radio inputs. It differs for each mounted group, so two open pickers
  // can't uncheck each other's rows.
  const group = useId()
  const line = peopleLine(read)
  // Without a line the read went well, so no rows means that nobody matched, and the group goes
  // away together with its legend.
  if (!line && found.length === 0) return null
  // With 8 people found, five rows show and the text below is given 5 and 8. With exactly 5 there
  // is no such text. Somebody picked from beyond the fifth place stays picked, but no row shows
  // it.
  return (
    <PickerGroup legend={SLACK_COPY.people}>
      {line && <GroupLine line={line} onRetry={onRetry} />}
      {found.slice(0, SLACK_PEOPLE_SHOWN).map((person) => (
        <PersonRow key={person.id} {...{ group, person, onPick }} checked={person.id === picked?.id} />
      ))}
      {found.length > SLACK_PEOPLE_SHOWN && (
        <p className={SMALL_LINE_CLASS}>{SLACK_COPY.morePeople(SLACK_PEOPLE_SHOWN, found.length)}</p>
      )}
    </PickerGroup>
  )
}

/**
 * `state` may only be read once `status` is known to be 'ok', so the checks on `status` come
 * first. A 'failed' line leads to a retry in `GroupLine`, and a 'note' doesn't.
 */
function peopleLine(read: PeopleRead): Line | null {
  if (read.status === 'loading') return { status: 'loading', text: SLACK_COPY.peopleLoading }
  if (read.status === 'unsupported') return { status: 'note', text: SLACK_COPY.peopleUnsupported }
  if (read.status !== 'ok') return { status: 'failed', text: SLACK_COPY.peopleFailed }
  if (read.state === 'degraded') return { status: 'failed', text: SLACK_COPY.peopleDegraded }
  if (read.state === 'not-connected') return { status: 'note', text: SLACK_COPY.peopleNotConnected }
  if (read.state === 'too-large') return { status: 'note', text: SLACK_COPY.peopleTooMany }
  // Counts the people who were read, not those found. A query without a match therefore gives null
  // here, not the text for an empty Slack.
  return read.people.length === 0 ? { status: 'note', text: SLACK_COPY.noPeople } : null
}

type PersonRowProps = Pick<PeopleProps, 'onPick'> & {
  readonly group: string
  readonly person: SlackPerson
  readonly checked: boolean
}

function PersonRow({ group, person, checked, onPick }: PersonRowProps) {
  const { id, name, displayName, hasPhoto } = person
  // The input is only visually hidden, so the keyboard still reaches it. The label takes the
  // clicks and shows the checked and focused states through its `has-` classes.
  return (
    <label
      data-tip={name}
      className={`${SLACK_ROW_CLASS} relative outline-accent has-checked:bg-selected has-focus-visible:outline-2 has-checked:[--muted:var(--secondary)]`}
    >
      <input type="radio" name={group} checked={checked} onChange={() => onPick(person)} className="sr-only" />
      <PersonMark name={name} picture={useSlackPhoto(id, hasPhoto)} size={22} ring={false} />
      <span dir="auto" className="truncate">
        {name}
      </span>
      {displayName && displayName !== name && <span className="truncate text-muted type-caption">{displayName}</span>}
      {checked && <CallIcon name="check" className="ms-auto size-4 shrink-0 text-accent" />}
    </label>
  )
}

type ChannelsProps = {
  readonly read: ChannelRead
  readonly found: readonly SlackChannel[]
  readonly onPick: (channel: SlackChannel) => void
  readonly onRetry: () => void
}

/**
 * A click hands the channel over at once and nothing stays checked, hence buttons and not radios.
 * Unlike the people, the channels found are not cut to a number.
 */
export function SlackChannels({ read, found, onPick, onRetry }: ChannelsProps) {
  const line = channelsLine(read)
  if (!line && found.length === 0) return null
  return (
    <PickerGroup legend={SLACK_COPY.channels}>
      {line && <GroupLine line={line} onRetry={onRetry} />}
      {!line && read.status === 'ok' && read.publicOnly && <p className={SMALL_LINE_CLASS}>{SLACK_COPY.publicOnly}</p>}
      {found.length > 0 && (
        <ul aria-label={SLACK_COPY.channels}>
          {found.map((channel) => (
            <li key={channel.id}>
              <button type="button" onClick={() => onPick(channel)} className={SLACK_ROW_CLASS}>
                <span aria-hidden className="w-5.5 shrink-0 text-center text-muted">
                  #
                </span>
                <span data-tip-cut className="grow truncate">
                  {channel.name}
                </span>
                {channel.isPrivate && <span className="text-muted type-caption">{SLACK_COPY.private}</span>}
              </button>
            </li>
          ))}
        </ul>
      )}
    </PickerGroup>
  )
}

function channelsLine(read: ChannelRead): Line | null {
  if (read.status === 'loading') return { status: 'loading', text: SLACK_COPY.loading }
  // Takes in each status that is neither loading nor ok, so 'unsupported' gets the failed text
  // here, while the people have a note for it.
  if (read.status !== 'ok') return { status: 'failed', text: SLACK_COPY.failed }
  if (read.state === 'degraded') return { status: 'failed', text: SLACK_COPY.degraded }
  if (read.state === 'not-connected') return { status: 'note', text: SLACK_COPY.notConnected }
  // The answer can say that there are no channels or bring an empty list, and both end in the same
  // note.
  const hasNone = read.state === 'no-channels' || read.channels.length === 0
  return hasNone ? { status: 'note', text: SLACK_COPY.noChannels } : null
}

function GroupLine({ line: { status, text }, onRetry }: { readonly line: Line; readonly onRetry: () => void }) {
  if (status === 'note') return <p className="px-2 py-1.5 text-muted">{text}</p>
  // `status` picks which of the two texts shows, so the same one can be passed for both.
  return <ListState status={status} loading={text} failed={text} onRetry={onRetry} />
}
