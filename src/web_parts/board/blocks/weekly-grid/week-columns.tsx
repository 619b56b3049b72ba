/*
 * Builds the table columns for the weeks of a grid view, with their headers and figure cells.
 * Without last year each week is one column; with it, a week becomes a group that starts with last
 * year, goes on to this year and may end with the change between them. Widths are worked out once
 * for the whole view and handed down, so that figures line up whether or not they have a tag. The
 * cells read the view's rows by week index, so a row's lists must be in the order of the columns.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import type { TableColumn } from '../../../data-table/table-model'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { A2uiWeeklyGridChangeTag, ChangeTagContent, type WeeklyGridChangeTag } from '../../charts/changes/change-cells'
import { VALENCE_TEXT_CLASS } from '../../charts/changes/valence-class'
import { WEEK_TAG_SPOKEN_COPY, WEEKLY_GRID_YEAR_CHANGE_COPY } from './grid-copy'
import type { WeeklyGridView, WeeklyGridViewRow } from './grid-view'
import { type WeekWidths, weeklyGridSingleColumnWidth, weeklyGridWeekWidths, weekTagWidthPx } from './grid-widths'
import type { LastYearHeader } from './last-year'
import type { WeekColumn } from './week-figures'

/** The columns of a grid's weeks: one for each, or a group of two or three beside last year. */

type Column = TableColumn<WeeklyGridViewRow>

/** Sets each week's group apart from the one before. */
const PAIR_START = '-ms-3 flex h-full items-center justify-end border-border border-s ps-3'

export function weeklyGridWeekColumns(view: WeeklyGridView): Column[] {
  if (view.lastYear) return pairColumns(view, view.lastYear.headers)
  const tagWidth = weekTagWidthPx(view)
  const width = `${weeklyGridSingleColumnWidth(view)}px`
  return view.columns.map((column, week) => ({
    ...{ key: column.weekStart, label: column.label, align: 'right', width, customHeader: true },
    header: <HeaderText>{column.label}</HeaderText>,
    cell: (row) => thisYearFigure(row, week, tagWidth),
  }))
}

/**
 * A group of three columns shares one week, so the keys differ by suffix: -ly for last year, none
 * for this year and -yoy for the change.
 */
function pairColumns(view: WeeklyGridView, headers: readonly LastYearHeader[]): Column[] {
  const widths = weeklyGridWeekWidths(view)
  const tagWidth = weekTagWidthPx(view)
  return view.columns.flatMap((column, index): Column[] => {
    // Headers are matched to columns by position. Where one is missing, the column's own label
    // names the week and the year's line stays empty.
    const header = headers[index]
    const week = header?.week ?? column.label
    const ofPair = { align: 'right', customHeader: true } as const
    return [
      {
        ...{ ...ofPair, key: `${column.weekStart}-ly`, width: `${widths.lastYear}px` },
        label: `${week} ${header?.lastYear ?? ''}`,
        header: (
          <div className={PAIR_START}>
            <WeekHeader week={week} text={header?.lastYear ?? ''} />
          </div>
        ),
        cell: (row) => <div className={PAIR_START}>{lastYearFigure(row, index, week, tagWidth)}</div>,
      },
      {
        ...{ ...ofPair, key: column.weekStart, width: `${widths.thisYear}px` },
        label: `${week} ${header?.thisYear ?? ''}`,
        header: (
          <WeekHeader
            week={week}
            text={header?.thisYear ?? ''}
            span={view.showYearChange ? undefined : shareOf(widths.lastYear + widths.thisYear, widths.thisYear)}
          />
        ),
        // Both years of a group can have a tag for the week before, so a spoken suffix tells them
        // apart.
        cell: (row) => thisYearFigure(row, index, tagWidth, WEEK_TAG_SPOKEN_COPY.thisYear),
      },
      ...(view.showYearChange ? [yearChangeColumn(column, index, week, widths)] : []),
    ]
  })
}

/**
 * As the last column of its group, this one carries the visible week label in place of the
 * this-year column, which then gets no span.
 */
function yearChangeColumn({ weekStart }: WeekColumn, index: number, week: string, widths: WeekWidths): Column {
  const group = widths.lastYear + widths.thisYear + widths.yearChange
  return {
    ...{ key: `${weekStart}-yoy`, align: 'right', width: `${widths.yearChange}px`, customHeader: true },
    label: `${week} ${WEEKLY_GRID_YEAR_CHANGE_COPY.header}`,
    header: (
      <WeekHeader week={week} text={WEEKLY_GRID_YEAR_CHANGE_COPY.header} span={shareOf(group, widths.yearChange)} />
    ),
    cell({ yearChange }) {
      // A row without year changes, or without one for this week, leaves the cell empty.
      const tag = yearChange?.[index]
      return tag && <A2uiWeeklyGridChangeTag change={tag} />
    },
  }
}

/**
 * Gives a group's width as a percentage of one column's own: in a group of 240 px, a column of 80
 * px gets 300%, so its label can cover all three. The own width must not be zero.
 */
const shareOf = (width: number, own: number) => `${(width / own) * 100}%`

type WeekHeaderProps = {
  readonly week: string
  readonly text: string
  /** How far the week's label reaches back over its group. Without it, only screen readers get the label. */
  readonly span?: string | undefined
}

/**
 * The visible week label is placed absolutely and takes up no room. The hidden blank line below
 * keeps its place in each header, so the second lines stand level across the group, with or
 * without a label.
 */
function WeekHeader({ week, text, span }: WeekHeaderProps) {
  return (
    <HeaderText>
      {span === undefined ? (
        <span className="sr-only">{week}</span>
      ) : (
        <span className="absolute end-0 top-1 text-center text-primary" style={{ width: span }}>
          {week}
        </span>
      )}
      <span aria-hidden className="block">
        &nbsp;
      </span>
      <span className="block">{text}</span>
    </HeaderText>
  )
}

/** The dates of the weeks are easier to read in small letters, so all headers of a grid have them. */
export function HeaderText({
  atStart = false,
  children,
}: {
  readonly atStart?: boolean
  readonly children: ReactNode
}) {
  return (
    <div className={cx('whitespace-nowrap py-1 text-secondary type-caption', atStart ? 'text-start' : 'text-end')}>
      {children}
    </div>
  )
}

/**
 * Serves both layouts. Only the one beside last year passes a suffix, and that also changes which
 * tooltip the figure gets.
 */
function thisYearFigure(
  { cells, tooltips, weekChange }: WeeklyGridViewRow,
  week: number,
  tagWidth: number,
  tagSrSuffix?: string,
) {
  return (
    <A2uiWeeklyGridFigureCell
      text={cells[week] ?? ''}
      tooltip={tooltips[week] ?? ''}
      tag={weekChange?.[week]}
      tagWidth={tagWidth}
      tagSrSuffix={tagSrSuffix}
    />
  )
}

/**
 * A row may have nothing for last year. The figure is then empty and the tooltip falls back to the
 * week's name. Figures that could not be read are muted, to set them apart from real ones.
 */
function lastYearFigure(
  { lastYear, lastYearWeekChange }: WeeklyGridViewRow,
  index: number,
  week: string,
  tagWidth: number,
) {
  return (
    <A2uiWeeklyGridFigureCell
      text={lastYear?.cells[index] ?? ''}
      tooltip={lastYear?.tooltips[index] ?? week}
      muted={lastYear?.unread}
      tag={lastYearWeekChange?.[index]}
      tagWidth={tagWidth}
      tagSrSuffix={WEEK_TAG_SPOKEN_COPY.lastYear}
    />
  )
}

type FigureCellProps = {
  readonly text: string
  readonly tooltip: string
  readonly muted?: boolean | undefined
  readonly tag?: WeeklyGridChangeTag | null | undefined
  /** The place for a tag, in px, which is kept free without one. */
  readonly tagWidth?: number
  /** Says which year the tag belongs to. */
  readonly tagSrSuffix?: string | undefined
}

/** One figure. With a tag it is a tab stop, since the tag's tooltip says what it compares. */
function A2uiWeeklyGridFigureCell(props: FigureCellProps) {
  const { text, tooltip, muted = false, tag, tagWidth, tagSrSuffix } = props
  const look = cx('tabular-nums', muted && 'text-muted')
  // Without a tag, a margin as wide as the tag keeps its place free, so figures in one column end
  // at the same line.
  if (!tag) {
    return (
      <Tooltip label={tooltip}>
        <span className={look} style={{ marginInlineEnd: tagWidth }}>
          {text}
        </span>
      </Tooltip>
    )
  }
  // With a suffix, the tooltip is that of the figure alone. Without one, the tag's own explanation
  // follows on a second line.
  return (
    <Tooltip label={tagSrSuffix ? tooltip : figureWithTagTooltip(tooltip, tag)} tapToOpen>
      <span
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        className="inline-flex items-baseline rounded-tick"
      >
        <span className={look}>{text}</span>
        <span className="text-end" style={{ width: tagWidth }}>
          <A2uiWeeklyGridChangeTagText tag={tag} />
        </span>
        {tagSrSuffix && <span className="sr-only">{tagSrSuffix}</span>}
      </span>
    </Tooltip>
  )
}

function figureWithTagTooltip(tooltip: string, tag: WeeklyGridChangeTag): string {
  return `${tooltip}\n${tag.tooltip}`
}

function A2uiWeeklyGridChangeTagText({ tag }: { readonly tag: WeeklyGridChangeTag }) {
  // Only a real change is coloured by whether it is good or bad. Other tags show their plain text,
  // muted.
  const tone = tag.kind === 'change' ? VALENCE_TEXT_CLASS[tag.valence] : 'text-muted'
  return (
    <span className={cx('tabular-nums type-caption', tone)}>
      {tag.kind === 'change' ? <ChangeTagContent change={tag} /> : tag.text}
    </span>
  )
}
