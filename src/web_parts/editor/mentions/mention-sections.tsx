/*
 * Builds the three sections of the mention menu from a query and the latest answers, and decides
 * whether they are worth showing. Each section turns its answer into rows, or into a note while it
 * loads or after it fails. A row carries its own `run`, which gets the editor and the typed range
 * when the row is picked. Nothing is stored here: the sections are computed anew from the context,
 * so the check for showing and the drawn menu agree if they get the same context.
 */
import { AlarmClock, Calendar, CalendarSearch, FilePlus, FileText, type LucideIcon } from 'lucide-react'
import { collapseWhiteSpace } from '../../../bridge/collapse-white-space'
import type { DateTarget } from '../../../bridge/markdown/chip-links'
import { PersonMark } from '../../../renderer/shared/faces/person-mark'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { dateChipContent, reminderChipContent } from '../chips/date-chip-values'
import { insertAtTypedMention } from '../chips/just-picked'
import { MENTION_NODE_NAME } from '../chips/mention-node'
import { insertPageLink } from '../chips/page-link-node'
import { chipMomentText, labelOf } from '../dates/chip-times'
import { openDatePicker } from '../dates/date-picker-state'
import { pageLinkKey } from '../names/page-link-names-store'
import type { SuggestionRow } from '../suggestions/suggestion-row'
import type { SuggestionSection } from '../suggestions/suggestion-section-menu'
import { type DateOffer, MENTION_DATE_COPY } from './date-offer'
import { nameMatches } from './name-matches'
import { answersNothing, mentionPagesQuery, type PagesAnswer } from './pages/mention-pages-store'
import type { FoundPage } from './pages/page-requests'
import { startNewPage } from './pages/start-new-page'
import { NEW_PAGE_COPY, type NewPageOffer } from './pages/use-new-page-offer'
import type { MentionPerson, PeopleAnswer } from './people/mention-people-store'

const PEOPLE_COPY = {
  label: 'People',
  loading: 'Loading people…',
  failed: "Couldn't load people. Check your connection.",
}
const PAGES_COPY = {
  label: 'Pages',
  loading: 'Searching pages…',
  failed: "Couldn't search pages. Check your connection.",
}

/** Few enough for a lone "@" to show all three sections. */
const ROWS_WITHOUT_QUERY = 3
const ROWS_WITH_QUERY = 5
const NEW_PAGE_ROW_KEY = 'new-page'
const NEW_PAGE_TITLE_MAX_CHARS = 200
/** Past the title limit, so that the row can say that a title is too long before it goes. */
const RUNNING_TEXT_CHARS = NEW_PAGE_TITLE_MAX_CHARS + 40
/**
 * The white space is needed: "Version 1.2" can still be a title, while "Done. Next" counts as
 * running text.
 */
const SENTENCE_END = /[.!?]\s/

/** `pages` and `dates` are null in a menu without that section. */
export type MentionContext = {
  readonly query: string
  readonly people: PeopleAnswer
  readonly pages: PagesAnswer | null
  readonly dates: DateOffer | null
}

export function mentionSections(context: MentionContext): SuggestionSection[] {
  // The order is the order on screen. As the first row is what Enter takes, a person goes before a
  // page, and a page before a date.
  return [peopleSection(context), pagesSection(context), dateSection(context)]
}

/** A note alone keeps the menu open only for a single word: after a space, the writer may simply be writing on. */
export function mentionMenuShouldShow(context: MentionContext): boolean {
  if (/^\s/.test(context.query)) return false
  const isOneWord = !/\s/.test(context.query)
  // A section that is ready but has no match gives neither rows nor a note, so it doesn't keep the
  // menu open.
  return mentionSections(context).some(({ items, note }) => items.length > 0 || (isOneWord && note !== undefined))
}

const rowLimit = (query: string) => (query === '' ? ROWS_WITHOUT_QUERY : ROWS_WITH_QUERY)

function peopleSection({ query, people }: MentionContext): SuggestionSection {
  const section = { id: 'people', label: PEOPLE_COPY.label }
  // The status doubles as the key of the text, so a new status that isn't ready needs an entry in
  // `PEOPLE_COPY`.
  if (people.status !== 'ready') return { ...section, items: [], note: PEOPLE_COPY[people.status] }
  const matching = people.people.filter(({ name }) => nameMatches(name, query))
  return { ...section, items: matching.slice(0, rowLimit(query)).map(personRow) }
}

function personRow({ userId, name, avatarUrl }: MentionPerson): SuggestionRow {
  const mention = { type: MENTION_NODE_NAME, attrs: { id: userId, label: name } }
  return {
    key: userId,
    title: name,
    leading: <PersonMark userId={userId} name={name} picture={avatarUrl} size={24} ring={false} />,
    run: (editor, range) => insertAtTypedMention(editor, range, mention),
  }
}

function pagesSection(context: MentionContext): SuggestionSection {
  const { query, pages: answer } = context
  const { pages, note } = findPages(query, answer)
  const items = pages.slice(0, rowLimit(query)).map(pageRow)
  // Added after the cut, so the row doesn't count towards the limit: five pages and this one make
  // six. Its title comes from the typed query, even where the answer still belongs to an earlier
  // one.
  if (answer?.status === 'ready' && answer.newPage && couldBeTitle(context)) {
    items.push(newPageRow(query, answer.newPage))
  }
  return { id: 'pages', label: PAGES_COPY.label, items, note }
}

/** Narrows the last answer at once, while the next search settles. */
function findPages(typed: string, answer: PagesAnswer | null): { pages: readonly FoundPage[]; note?: string } {
  const query = mentionPagesQuery(typed)
  const searching = { pages: [], note: PAGES_COPY.loading }
  if (!answer) return { pages: [] }
  if (answer.status === 'loading') return searching
  // A failure counts for its own query alone. For a different one the next search is still to
  // come, so the note says that it is searching.
  if (answer.status === 'failed') return answer.query === query ? { pages: [], note: PAGES_COPY.failed } : searching
  const pages = answer.pages.filter(({ name }) => nameMatches(name, query))
  // With the answer for "tra" at hand, "trav" still finds "Travel policy" and shows it at once.
  // "bud" finds nothing in it, which proves nothing yet, so the loading note stands until an
  // answer covers "bud".
  return pages.length > 0 || answer.query === query || answersNothing(answer, query) ? { pages } : searching
}

function pageRow(page: FoundPage): SuggestionRow {
  return {
    key: pageLinkKey(page),
    title: page.name,
    subLabel: page.location,
    ariaLabel: `${page.name}, ${page.location}`,
    leading: <RowIcon icon={FileText} />,
    run: (editor, range) => insertPageLink(editor, range, page),
  }
}

/**
 * Not a date, because the row would stand first and keep Enter from picking the date. Not running text, because the
 * row would keep the menu open to the paragraph's end.
 */
function couldBeTitle({ query, dates }: MentionContext): boolean {
  // The length is that of the raw query. From 201 to 240 characters the row can still show,
  // disabled if the title is too long; at 241 it goes.
  return query !== '' && !dates?.choices && query.length <= RUNNING_TEXT_CHARS && !SENTENCE_END.test(query)
}

function newPageRow(typed: string, { create, busy, refusal }: NewPageOffer): SuggestionRow {
  const title = collapseWhiteSpace(typed)
  // Measured after white space is collapsed, so a query of 205 characters with ten surplus spaces
  // is a title of 195 and fits.
  const tooLong = title.length > NEW_PAGE_TITLE_MAX_CHARS ? NEW_PAGE_COPY.tooLong : undefined
  // A refusal comes first, because waiting or a shorter title wouldn't lift it. A page on its way
  // comes next, and the length last.
  const disabledReason = refusal ?? (busy ? NEW_PAGE_COPY.creating : tooLong)
  return {
    key: NEW_PAGE_ROW_KEY,
    title: NEW_PAGE_COPY.title,
    subLabel: disabledReason ?? `“${title}”`,
    ariaLabel: `${NEW_PAGE_COPY.title}, ${title}`,
    leading: <RowIcon icon={FilePlus} />,
    disabledReason,
    pickOnlyWhenChosen: true,
    run(editor, range) {
      // The reason is the one from when the row was built, so what the row says and what it does
      // agree.
      if (!disabledReason) void startNewPage(editor, range, title, create)
    },
  }
}

function dateSection({ dates }: MentionContext): SuggestionSection {
  const section = { id: 'date', label: MENTION_DATE_COPY.label, note: dates?.note }
  if (!dates?.choices) return { ...section, items: [] }
  const { date, remindAt } = dates.choices
  // A moment that has passed has no `remindAt`. Its section is then the date and the picker,
  // without a reminder between them.
  const reminders = remindAt ? [reminderRow(remindAt, dates)] : []
  return { ...section, items: [dateRow(date, dates), ...reminders, pickDateRow(dates.bare ? null : date)] }
}

function dateRow(date: DateTarget, { bare, timeZone }: DateOffer): SuggestionRow {
  return {
    key: bare ? 'today' : `date:${date.kind === 'day' ? date.day : date.at}`,
    title: bare ? MENTION_DATE_COPY.today : labelOf(date, timeZone),
    leading: <RowIcon icon={Calendar} />,
    run: (editor, range) => insertAtTypedMention(editor, range, dateChipContent(date, timeZone)),
  }
}

function reminderRow(at: string, { bare, timeZone }: DateOffer): SuggestionRow {
  // The text for a lone "@" is fixed and not computed from `at`. It holds because `offerFor` takes
  // the day after today with an empty time; a change there needs a new text here.
  const due = bare ? MENTION_DATE_COPY.tomorrowMorning : chipMomentText(at, timeZone)
  return {
    key: `remind:${at}`,
    title: MENTION_DATE_COPY.remindMe,
    subLabel: due,
    ariaLabel: `${MENTION_DATE_COPY.remindMe}, ${due}`,
    leading: <RowIcon icon={AlarmClock} />,
    run: (editor, range) => insertAtTypedMention(editor, range, reminderChipContent(at, timeZone)),
  }
}

function pickDateRow(start: DateTarget | null): SuggestionRow {
  return {
    key: 'pick-date',
    title: MENTION_DATE_COPY.pickDate,
    leading: <RowIcon icon={CalendarSearch} />,
    // The range goes along because the picker inserts later, and has to know which typed text the
    // date is for.
    run: (editor, range) => openDatePicker(editor, { mode: 'insert', range, start }),
  }
}

/** As wide as a face, so that all titles line up. */
function RowIcon({ icon }: { readonly icon: LucideIcon }) {
  return (
    <span className="grid size-6 shrink-0 place-items-center text-secondary">
      <StripIcon icon={icon} size={16} />
    </span>
  )
}
