/*
 * Draws the line above a list's rows. Among several lists it has a caret that folds the section,
 * the list's name as a button and a count; for a solo list only the count is left. The progress
 * figure and its options menu follow in both cases. Nothing here holds state: a click goes out
 * through the callbacks, and the new `open` or `mode` comes back as props.
 */
import type { TaskList } from '../../../../bridge/tasks/task'
import { buttonClass } from '../../../shared/controls/button-class'
import { cx } from '../../../shared/cx'
import { TaskIcon } from '../../common/task-icon'
import { collapseLabel, fieldLabel, taskCount } from '../../common/task-labels'
import { PROGRESS_MODES, type ProgressChoice, type ProgressMode } from '../../controls/list-preferences'
import { CutText } from '../../pickers/picker-list'
import { TaskMenuButton } from '../../pickers/task-menu-button'
import { CARET_CLASS, LINE_CLASS } from './list-look'
import { type Progress, percentOf } from './list-progress'
import { ProgressBar } from './rows/progress-bar'

const PROGRESS_COPY = {
  oneList: 'List progress',
  everyList: 'Progress of every list',
  offHint: 'Default',
  unavailable: 'No progress to show',
  notAllLoaded: 'Not every task is loaded yet.',
  nothingToMeasure: 'This list has no tasks to count.',
}
/**
 * The `Record` over `ProgressMode` makes a mode without a label a type error, so a new mode has to
 * be named here too.
 */
const MODE_LABELS: Readonly<Record<ProgressMode, string>> = {
  off: 'Off',
  percent: 'Percentage',
  fraction: 'Done of all',
}
/**
 * Has the list's name in it because several sections can each show this button with the same icon,
 * and a screen reader needs to tell them apart.
 */
const listOptionsLabel = (name: string) => `Progress options for ${name}`

type ListSectionHeadProps = {
  readonly list: TaskList
  /** Of the loaded tasks. */
  readonly count: number
  /** More pages follow. */
  readonly isPart: boolean
  /** The place is this one list, whose name is the screen's title already. */
  readonly solo: boolean
  /** The place is a space, so the list's folder is named. */
  readonly folder: boolean
  readonly open: boolean
  /**
   * Neither this nor `onOpenList` has a button when `solo` is set, so a solo section can't be
   * folded from its head.
   */
  readonly onToggle: () => void
  readonly onOpenList: () => void
  /** Null when it isn't known. */
  readonly progress: Progress | null
  readonly progressChoice: ProgressChoice
}

export function ListSectionHead(props: ListSectionHeadProps) {
  // The two progress props aren't taken out here, as the whole props object is passed on to the
  // progress controls.
  const { list, count, isPart, solo, folder, open, onToggle, onOpenList } = props
  return (
    <div className={cx(LINE_CLASS, !solo && 'pt-3')}>
      {solo ? (
        <span className="shrink-0 pl-1 text-secondary tabular-nums">{taskCount(count, isPart)}</span>
      ) : (
        <>
          <button
            type="button"
            aria-label={collapseLabel(open, list.name)}
            aria-expanded={open}
            onClick={onToggle}
            className={cx(CARET_CLASS, 'touch-target -mr-1 hover:bg-hover')}
          >
            <TaskIcon name="next" className={cx('size-4', open && 'rotate-90')} />
          </button>
          <button
            type="button"
            onClick={onOpenList}
            className="flex min-w-0 rounded-tick underline-offset-2 type-heading hover:underline"
          >
            <CutText>{list.name}</CutText>
          </button>
          {folder && list.folderName && <CutText className="max-w-48 text-muted">{list.folderName}</CutText>}
          <span className="text-muted tabular-nums type-caption">{isPart ? `${count}+` : count}</span>
        </>
      )}
      <ListProgressControls {...props} />
    </div>
  )
}

function ListProgressControls({ list, solo, progress, progressChoice: { mode, onMode } }: ListSectionHeadProps) {
  const items = PROGRESS_MODES.map((key) => ({
    key,
    label: MODE_LABELS[key],
    checked: key === mode,
    hint: key === 'off' ? PROGRESS_COPY.offHint : undefined,
    // Reports the picked key only. The check mark and the figure change once the owner of the
    // choice passes the new `mode` down.
    run: () => onMode(key),
  }))
  // The menu stays when the mode is `off` and the figure is gone, otherwise progress couldn't be
  // turned on again.
  return (
    <>
      {mode !== 'off' && <ProgressFigure progress={progress} mode={mode} />}
      <TaskMenuButton
        label={listOptionsLabel(list.name)}
        heading={solo ? PROGRESS_COPY.oneList : PROGRESS_COPY.everyList}
        align="left"
        items={items}
        className={buttonClass('quiet', 'icon-small')}
      >
        <TaskIcon name="dots" />
      </TaskMenuButton>
    </>
  )
}

function ProgressFigure({ progress, mode }: { progress: Progress | null; mode: ProgressMode }) {
  // A total of zero is held back from `percentOf`, since a share of nothing has no meaning.
  if (progress && progress.total > 0) {
    // Left undefined, the text falls back to the percentage in the bar. With 2 of 8 done, fraction
    // mode reads 2/8, while the bar's width still comes from `percentOf`.
    const text = mode === 'fraction' ? `${progress.done}/${progress.total}` : undefined
    return (
      <span className="ml-2">
        <ProgressBar percent={percentOf(progress)} text={text} />
      </span>
    )
  }
  // Null means that the figure isn't known, as with more pages to load and no totals; a progress
  // object that gets this far was measured and found empty.
  const reason = progress ? PROGRESS_COPY.nothingToMeasure : PROGRESS_COPY.notAllLoaded
  // As an image with a label, the empty bar and its dash are announced as the reason, the same one
  // that the tooltip shows.
  return (
    <span role="img" aria-label={fieldLabel(PROGRESS_COPY.unavailable, reason)} data-tip={reason} className="ml-2">
      <ProgressBar percent={null} />
    </span>
  )
}
