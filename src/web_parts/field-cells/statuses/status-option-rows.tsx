/*
 * Draws the status rows of a picker and turns a pointer drag into a pair of keys for the caller.
 * The caller owns the search, the active row, the open menu and the order; the one state kept here
 * is the option being dragged, which feeds the floating copy. Rows whose key is in `editable` are
 * wrapped for sorting and get a grip and an edit button, the others can just be chosen. After a
 * drop the rows keep their order until the caller passes new `matches`.
 */
import { closestCenter, DndContext, type DragEndEvent } from '@dnd-kit/core'
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { Ellipsis, GripVertical } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { buttonClass } from '../../../renderer/shared/controls/button-class'
import { cx } from '../../../renderer/shared/cx'
import { MovingCopy } from '../../../renderer/shared/drag/moving-copy'
import { NO_ANNOUNCEMENTS, useDragSensors } from '../../../renderer/shared/drag/use-drag-sensors'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { onlyUpAndDown } from '../../../renderer/shared/layout/only-up-and-down'
import { LiveDragGuard } from '../../data-table/columns/live-drag-guard'
import { type AttributeOption, OptionPill, SelectedCheck } from '../attribute-picker'

/**
 * Rows without a grip get this box too as long as the list is editable, so all the pills start at
 * the same place.
 */
const GRIP_CLASS = 'grid h-6 w-3 shrink-0 place-items-center text-muted'
/**
 * Hides by opacity, which keeps the space taken and the edit button reachable by keyboard. Coarse
 * pointers can't hover, so they see it all the time.
 */
const REVEALED_CLASS =
  'opacity-0 group-hover/option:opacity-100 group-has-data-active/option:opacity-100 group-focus-within/option:opacity-100 any-pointer-coarse:opacity-100'

const editLabel = (label: string) => `Edit ${label}`

/**
 * Each index in this model counts in `matches`, the filtered rows, and not in the whole list.
 */
export type StatusOptionRowsModel = {
  /** Their values are status keys. */
  readonly matches: readonly AttributeOption[]
  /** The list's own statuses. Null when nothing can be edited. */
  readonly editable: ReadonlySet<string> | null
  readonly optionId: (index: number) => string
  readonly value: string
  readonly activeIndex: number
  /** The status whose menu is open. */
  readonly openKey: string | null
  readonly optionTestId: (key: string) => string
  readonly onHover: (index: number) => void
  readonly onChoose: (index: number) => void
  /**
   * Stops new drags while a delete or another move is still running.
   */
  readonly dragLocked: boolean
  readonly menuId: string
  readonly onToggleMenu: (key: string) => void
  /**
   * Gets keys and not positions, since the shown rows may be a filtered part of the list.
   */
  readonly onDrop: (key: string, targetKey: string) => void
}

/** The statuses of a picker. Those of the list can be dragged by their grips. */
export function StatusOptionRows(model: StatusOptionRowsModel) {
  const { matches, editable, onDrop } = model
  // Holds the option itself, so the floating copy can draw its pill without looking it up again.
  const [dragged, setDragged] = useState<AttributeOption | null>(null)
  // The arrow keys move a status in the panel's search box.
  const { sensors } = useDragSensors(() => undefined)
  // Must list the keys in the order in which the rows stand, or the sorting strategy would shift
  // the wrong rows. Statuses from outside the list are left out, and without `editable` it is
  // empty.
  const sortable = matches.map(({ value }) => value).filter((key) => editable?.has(key))

  function onDragEnd({ active, collisions }: DragEndEvent) {
    setDragged(null)
    // closestCenter sorts the nearest row first. A row let go over its own place finds its own id
    // here, and nothing is reported.
    const target = collisions?.[0]?.id
    // The drag library allows ids that are numbers too, hence the conversion. The ids given to it
    // here are status keys.
    if (target !== undefined && target !== active.id) onDrop(String(active.id), String(target))
  }
  const rows = matches.map((option, index) => {
    const row = { model, option, index }
    // The choice is made by component because useSortable is a hook and can't be called for some
    // rows only. If a status enters or leaves `editable`, its row is mounted anew.
    const Row = editable?.has(option.value) ? SortableOptionRow : OptionRow
    return <Row key={option.value} {...row} />
  })
  // With nothing editable each row is a plain OptionRow, so no drag context is needed around them.
  if (!editable) return rows

  return (
    <DndContext
      sensors={sensors}
      modifiers={[onlyUpAndDown]}
      collisionDetection={closestCenter}
      onDragStart={({ active }) => setDragged(matches.find(({ value }) => value === active.id) ?? null)}
      onDragEnd={onDragEnd}
      onDragCancel={() => setDragged(null)}
      // Only the pointer drags here.
      accessibility={{ container: document.body, announcements: NO_ANNOUNCEMENTS }}
    >
      <LiveDragGuard dragging={dragged !== null} cursor="grabbing" onSkipped={() => setDragged(null)} />
      <SortableContext items={sortable} strategy={verticalListSortingStrategy}>
        {rows}
      </SortableContext>
      <MovingCopy>
        {dragged && (
          <div
            data-testid="status-option-drag-copy"
            className="flex min-h-8 items-center gap-1 rounded-control border border-border bg-elevated px-1 shadow-float"
          >
            <span className={GRIP_CLASS}>
              <StripIcon icon={GripVertical} size={12} />
            </span>
            <OptionPill option={dragged} />
          </div>
        )}
      </MovingCopy>
    </DndContext>
  )
}

/**
 * `frame`, `grip` and `dragging` come from SortableOptionRow. A row without `grip` shows neither
 * the handle nor the edit button.
 */
type OptionRowProps = {
  readonly model: StatusOptionRowsModel
  readonly option: AttributeOption
  readonly index: number
  readonly frame?: ComponentProps<'div'>
  readonly grip?: ComponentProps<'span'>
  readonly dragging?: boolean
}

/**
 * The edit button lies over the option, not in it, since a screen reader wouldn't find it there. The list owns its
 * options by their ids.
 */
function OptionRow({ model, option, index, frame, grip, dragging }: OptionRowProps) {
  const { value: key, label } = option
  const isActive = index === model.activeIndex
  const isOpen = model.openKey === key
  const testId = model.optionTestId(key)
  return (
    <div {...frame} className={cx('group/option relative', dragging && 'opacity-40')}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the search box has the focus, and the keys. */}
      {/* biome-ignore lint/a11y/useFocusableInteractive: see above. */}
      <div
        role="option"
        id={model.optionId(index)}
        aria-selected={key === model.value}
        data-active={isActive || undefined}
        data-open={isOpen || undefined}
        data-dragging={dragging || undefined}
        data-testid={testId}
        onMouseDown={(event) => event.preventDefault()}
        onPointerMove={() => model.onHover(index)}
        onClick={() => model.onChoose(index)}
        className={cx(
          'flex min-h-8 cursor-default items-center gap-1 rounded-control pr-8 pl-1 any-pointer-coarse:min-h-11 any-pointer-coarse:pr-12',
          (isActive || isOpen) && 'bg-hover',
        )}
      >
        {model.editable && (
          // biome-ignore lint/a11y/noStaticElementInteractions: for the pointer alone.
          // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
          <span
            aria-hidden
            {...grip}
            data-testid={grip && `${testId}-grip`}
            onClick={(event) => event.stopPropagation()}
            className={cx(
              GRIP_CLASS,
              grip && 'cursor-grab touch-none data-disabled:cursor-not-allowed',
              REVEALED_CLASS,
            )}
          >
            {grip && <StripIcon icon={GripVertical} size={12} />}
          </span>
        )}
        <OptionPill option={option} />
        {key === model.value && <SelectedCheck />}
      </div>
      {grip && (
        <button
          type="button"
          aria-label={editLabel(label)}
          aria-expanded={isOpen}
          aria-controls={isOpen ? model.menuId : undefined}
          data-testid={`${testId}-more`}
          onClick={() => model.onToggleMenu(key)}
          className={cx(
            buttonClass('quiet', 'icon-small'),
            'absolute top-0.5 right-0.5 -outline-offset-2 any-pointer-coarse:top-0',
            isOpen ? 'opacity-100' : REVEALED_CLASS,
          )}
        >
          <StripIcon icon={Ellipsis} size={16} />
        </button>
      )}
    </div>
  )
}

/**
 * Splits the drag between two elements: the whole row is measured and moved, but the listeners sit
 * on the grip alone, so a press elsewhere on the row still chooses it. Just the translation is
 * applied, without the scale, so a row keeps its size while the others make room.
 */
function SortableOptionRow(props: OptionRowProps) {
  const { dragLocked } = props.model
  // Only dragging is switched off by the lock. The row stays registered as a place to drop on.
  const { setNodeRef, setActivatorNodeRef, listeners, transform, transition, isDragging } = useSortable({
    id: props.option.value,
    disabled: { draggable: dragLocked },
  })
  return (
    <OptionRow
      {...props}
      frame={{ ref: setNodeRef, style: { transform: CSS.Translate.toString(transform), transition } }}
      grip={{ ref: setActivatorNodeRef, ...listeners, ...(dragLocked && DISABLED) }}
      dragging={isDragging}
    />
  )
}

/**
 * Marks a locked grip for the `data-disabled:` class. It may stand below its user, since it is
 * read at render, after the module has run.
 */
const DISABLED = { 'data-disabled': '' }
