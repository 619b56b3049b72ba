/*
 * Shows the list's settings in a card: sort, grouping, subtasks, density and columns, with a
 * footer to reset or save them. The controls draw from `model` and send partial changes to
 * `model.change`, so the card holds no draft of the settings. The only local state is whether the
 * form for a new field is open. Several buttons here vanish through their own click, and the code
 * then moves focus to something that remains in the card.
 */
import { useState } from 'react'
import type { ListField } from '../../../bridge/tasks/task-fields'
import { Button } from '../../shared/controls/button'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { TaskIcon } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import { type Anchored, PickerCard } from '../pickers/picker-card'
import { useFocusLater } from '../pickers/use-focus-later'
import { sortFields } from './list-layout'
import { NewFieldForm } from './new-field-form'
import type { ListViewModel } from './use-list-view-model'
import { ViewColumnsList } from './view-columns-list'
import { DENSITY_LABELS, GROUPING_LABELS, SAVED_VIEW_COPY, SUBTASKS_LABELS, VIEW_COPY } from './view-copy'
import { ViewRow, ViewSegment } from './view-row'
import { ViewSort } from './view-sort'

/** The list view's settings. Each takes effect at once; saving makes them everybody's. */
export function TaskViewPanel({ model, ...card }: Anchored & { readonly model: ListViewModel }) {
  // `view` is the person's choice and `layout` is what the list makes of it. While `subtasksOff`
  // gives a reason, the control shows 'collapsed', but the choice in `view` is left as it is.
  const { view, layout, subtasksOff, change } = model
  return (
    <PickerCard {...card} label={VIEW_COPY.button} width="w-100" tall staysOnScroll>
      <div className="grid grid-cols-1 gap-2 p-3.5">
        <ViewSort fields={sortFields(layout.shown)} sort={layout.sort} onSort={(sort) => change({ sort })} />
        <ViewRow label={VIEW_COPY.group}>
          <ViewSegment
            label={VIEW_COPY.group}
            labels={GROUPING_LABELS}
            values={layout.groupOptions}
            value={layout.group}
            onChange={(group) => change({ group })}
          />
        </ViewRow>
        <ViewRow label={VIEW_COPY.subtasks}>
          <ViewSegment
            label={VIEW_COPY.subtasks}
            labels={SUBTASKS_LABELS}
            values={['collapsed', 'expanded']}
            value={subtasksOff ? 'collapsed' : view.subtasks}
            onChange={(subtasks) => change({ subtasks })}
            disabledReason={subtasksOff}
          />
        </ViewRow>
        <ViewRow label={VIEW_COPY.density}>
          <ViewSegment
            label={VIEW_COPY.densityLabel}
            labels={DENSITY_LABELS}
            values={['comfortable', 'compact']}
            value={view.density}
            onChange={(density) => change({ density })}
          />
        </ViewRow>
      </div>
      <Columns model={model} />
      <SaveFooter model={model} />
    </PickerCard>
  )
}

function Columns({ model }: { model: ListViewModel }) {
  const { view, layout, newField, change } = model
  // The form also needs `newField.offered`. If the offer lapses, the form unmounts and loses what
  // was typed, but this stays true and an empty form appears when the offer returns.
  const [isFormOpen, setFormOpen] = useState(false)
  const { ref, focusLater } = useFocusLater()
  const focusNewFieldButton = () => focusLater('[data-new-field]')

  function hideAll() {
    // Keeps the first shown column. With A, B and C in all and B and C shown, `hidden` becomes A
    // and C. Columns are compared as objects, so `shown` must hold the same objects as `all`.
    change({ hidden: layout.all.filter((column) => column !== layout.shown[0]).map(({ key }) => key) })
    // Hide all is drawn only while more than one column shows, so the click removes the focused
    // button.
    focusNewFieldButton()
  }
  function toggle(key: string, visible: boolean) {
    // From the layout, not the choice: with every column hidden the first one still shows.
    const hidden = view.hidden.filter((other) => other !== key && !layout.shown.some((shown) => shown.key === other))
    // With A and B both hidden, A still shows. Turning B on drops B as the toggled key and A as a
    // shown one, which leaves nothing hidden. Keeping A in the list would make it vanish as B
    // appears.
    change({ hidden: visible ? hidden : [...hidden, key] })
  }
  function closeForm() {
    setFormOpen(false)
    focusNewFieldButton()
  }
  function onAdded(field: ListField | null) {
    // Null leaves the form open, so its message can be read. The view is read again in both cases,
    // since the field may be there.
    if (field) closeForm()
    model.fieldAdded()
  }

  return (
    <div ref={ref} className="border-border border-t">
      <div className="flex items-center gap-1 py-1.5 pr-2 pl-3.5">
        <h2 className="mr-auto text-muted type-label">{VIEW_COPY.columns}</h2>
        {model.solo && layout.shown.length > 1 && (
          <Button variant="quiet" size="small" onClick={hideAll}>
            {VIEW_COPY.hideAll}
          </Button>
        )}
        <Button
          data-new-field
          variant="quiet"
          size="small"
          aria-expanded={isFormOpen}
          disabledReason={newField.offered ? null : newField.reason}
          onClick={() => setFormOpen(true)}
        >
          <TaskIcon name="plus" />
          {VIEW_COPY.newField}
        </Button>
      </div>
      {isFormOpen && newField.offered && (
        <NewFieldForm
          listId={newField.listId}
          takenNames={[TASKS_COPY.task, ...layout.all.map(({ label }) => label)]}
          onAdded={onAdded}
          onCancel={closeForm}
        />
      )}
      <ViewColumnsList
        all={layout.all}
        shown={layout.shown}
        onToggle={toggle}
        onReorder={(order) => change({ order })}
      />
    </div>
  )
}

function SaveFooter({ model: { changed, save, reset } }: { model: ListViewModel }) {
  const said = save.offered ? save.said : null
  const isSaving = save.offered && save.saving
  // After a save the settings match the saved view, so the footer can remain with the outcome
  // alone and no buttons.
  if (!changed && !said) return null
  return (
    <div className="sticky bottom-0 z-20 grid gap-2 border-border border-t bg-elevated px-3.5 py-2.5">
      {said && <p className="text-secondary">{said}</p>}
      {changed && (
        <div ref={keepFocusInCard} className="flex justify-end gap-2">
          <Button variant="secondary" size="bar" onClick={reset}>
            {VIEW_COPY.reset}
          </Button>
          <Button
            size="bar"
            busy={isSaving}
            disabledReason={save.offered ? null : save.reason}
            onClick={save.offered ? save.save : undefined}
          >
            {isSaving ? SAVED_VIEW_COPY.saving : VIEW_COPY.save}
          </Button>
        </div>
      )}
    </div>
  )
}

/** Reset and Save remove their own buttons. */
function keepFocusInCard(buttons: HTMLElement | null) {
  // Found while the buttons are attached, since `closest` can't reach the card once they are
  // removed. React runs the returned function when the element goes. It would also run on each
  // render if this ref were an inline function.
  const card = buttons?.closest<HTMLElement>('[data-picker-card]')
  return () => restoreFocus(() => card)
}
