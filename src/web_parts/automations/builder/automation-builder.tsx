// The editor of one rule. It reads from top to bottom like the sentence that the rule will be.
import { Filter, PenLine, Play, Sparkles, X, Zap } from 'lucide-react'
import { memo, type ReactNode, useId, useRef } from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { cx } from '../../../renderer/shared/cx'
import { restoreFocus } from '../../../renderer/shared/focus/restore-focus'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { useLeaveCheck } from '../../../renderer/shared/navigation/leave-guard'
import { FailedNote } from '../../../renderer/shared/states/failed-state'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationTextarea, FoundationTextInput } from '../../kit/controls/foundation-fields'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { Takeover } from '../../kit/overlays/takeover'
import { useToast } from '../../kit/overlays/toasts'
import { ActionList } from '../actions/action-list'
import type { ActionRow } from '../actions/use-action-rows'
import { ACTION_OPTIONS, CONDITION_OPTIONS, stepLabel, TRIGGER_OPTIONS } from '../catalogue/automation-catalog'
import { ACTION_FIELDS, CONDITION_FIELDS, TRIGGER_FIELDS } from '../catalogue/automation-fields'
import {
  actionValues,
  hasHiddenValues,
  hasUnshowableParams,
  newAction,
  newCondition,
  newTrigger,
  triggerValues,
  withActionField,
  withConditionField,
} from '../recipe/builder-steps'
import { isScheduledTriggerKey } from '../recipe/scheduled-triggers'
import { conditionKeyOf, translateOne } from '../recipe/translate-conditions'
import { CatalogPicker } from './catalog-picker'
import { ColumnHead } from './column-head'
import { FieldMatrix } from './field-matrix'
import { RecipeSentence } from './recipe-sentence'
import { addedCondition, type ConditionRow, NAME_MAX, PROMPT_MAX } from './rule-draft'
import { TagsFieldOffer } from './tags-field-offer'
import { type BuilderOptions, useAutomationBuilder } from './use-automation-builder'

/**
 * Shared by triggers, conditions and actions. It stands under the fields of a step whose stored
 * parameters those fields can't display.
 */
const KEEPS_VALUES = "It holds values that can't be edited here. They stay until you enter others."
/**
 * Shown as a toast by the leave check. Cancel and closing ask with a dialog instead.
 */
const SAVE_OR_DISCARD = 'Save the automation that you are writing, or discard it, before you go on.'

type AutomationBuilderProps = BuilderOptions & {
  readonly open: boolean
  readonly locationName: string
  /** Of the workspace. Empty while it isn't known. */
  readonly timezone: string
}
/**
 * Taken from the hook's return type, so the sections below stop compiling when a member that they
 * read is renamed or dropped there.
 */
type Builder = ReturnType<typeof useAutomationBuilder>

/**
 * The hooks sit in a component of their own because they can't be called conditionally. It is
 * mounted only while the builder is open, so React state held by those hooks starts afresh with
 * each opening and is gone after closing.
 */
export function AutomationBuilder(props: AutomationBuilderProps) {
  return props.open ? <OpenBuilder {...props} /> : null
}

/**
 * Calls the builder hook once and hands the same object to each section, so they all read and
 * change one draft. The reason that blocks saving is shown beside the buttons and also given to
 * the save button, which takes it as its disabled reason.
 */
function OpenBuilder({ locationName, timezone, ...options }: AutomationBuilderProps) {
  const builder = useAutomationBuilder(options)
  const { blockReason, saving } = builder
  const requestClose = useRequestClose(builder, options.onClose)
  const reasonId = useId()
  return (
    <Takeover
      open
      onClose={() => void requestClose()}
      dismissible={!saving}
      title={`${options.rule ? 'Edit automation' : 'New automation'} in ${locationName}`}
      footer={
        <>
          <p id={reasonId} className="mr-2 min-w-0 text-secondary wrap-anywhere">
            {blockReason}
          </p>
          <FoundationButton disabled={saving} onClick={() => void requestClose()}>
            Cancel
          </FoundationButton>
          <FoundationButton
            tone="primary"
            busy={saving}
            disabledReason={blockReason}
            onClick={() => void builder.save()}
          >
            {options.rule ? 'Save automation' : 'Create automation'}
          </FoundationButton>
        </>
      }
    >
      <div className="mx-auto grid w-full max-w-180 grid-cols-1 gap-4 px-8 py-4">
        <DraftRequest builder={builder} />
        <TriggerSection builder={builder} timezone={timezone} />
        <ConditionsSection builder={builder} />
        <ActionsSection builder={builder} />
        <NameSection builder={builder} />
      </div>
    </Takeover>
  )
}

/** Asks before it drops what the person has written. */
function useRequestClose({ isChanged, saving }: Builder, onClose: () => void) {
  // Two ways of leaving are covered here. The returned function serves Cancel and the takeover's
  // own closing, and can ask with a dialog. The leave check only gets `isChanged` and a callback
  // that shows a toast: it drops nothing, so the person has to save or discard in the builder
  // first.
  const confirm = useConfirm()
  const { showToast } = useToast()
  useLeaveCheck(isChanged, () => showToast({ message: SAVE_OR_DISCARD }))
  return async () => {
    // Closing would unmount the builder in the middle of a save. The controls are disabled then as
    // well, but this also holds for a call that reaches the function in another way.
    if (saving) return
    const isDropped =
      !isChanged ||
      (await confirm({
        title: 'Discard your changes?',
        description: "What you've set up here isn't saved yet.",
        confirmLabel: 'Discard',
        cancelLabel: 'Keep editing',
        tone: 'danger',
      }))
    // Without changes the test above is true at once and no dialog appears. With changes the
    // promise must settle first, and "Keep editing" leaves the draft as it is.
    if (isDropped) onClose()
  }
}

/**
 * A generated draft isn't always put in place at once. While `hasOffer` is set it waits, and only
 * `takeOffered` replaces what the person has set up in the meantime.
 */
function DraftRequest({ builder }: { readonly builder: Builder }) {
  const { prompt, setPrompt, generate, generating, generationError, hasOffer, takeOffered } = builder
  // Counts the text as typed, spaces included, while the check for an empty prompt trims it.
  // Exactly PROMPT_MAX characters still pass, and one more gives the message. Nothing is cut off,
  // so a long paste can be shortened by hand. The number is grouped for reading: a limit of 2000
  // would be shown as 2,000.
  const tooLong =
    prompt.length > PROMPT_MAX ? `Shorten the text to ${PROMPT_MAX.toLocaleString('en')} characters` : null
  return (
    <ColumnHead icon={Sparkles} tone="purple" title="Describe it">
      <div className="flex flex-wrap items-start gap-2">
        <FoundationTextarea
          field={{ size: 'min-h-9 min-w-60 flex-1 field-sizing-content max-h-40 resize-none', padding: 'px-3 py-1.5' }}
          name="automation-prompt"
          aria-label="Describe the automation"
          placeholder="When a task is done, set its priority to low"
          rows={1}
          dir="auto"
          value={prompt}
          onChange={(event) => setPrompt(event.target.value)}
        />
        <FoundationButton
          size="lg"
          busy={generating}
          disabledReason={tooLong ?? (prompt.trim() === '' ? 'Describe the automation first' : null)}
          onClick={() => void generate()}
        >
          Write a draft
        </FoundationButton>
      </div>
      {tooLong && <p className="text-destructive type-caption">{tooLong}</p>}
      {generationError && (
        <p role="alert" className="text-destructive">
          {generationError}
        </p>
      )}
      {hasOffer && (
        <div role="status" className="flex flex-wrap items-center gap-3 text-secondary">
          The draft is ready. It replaces what you've set up since you asked.
          <FoundationButton size="sm" onClick={takeOffered}>
            Use the draft
          </FoundationButton>
        </div>
      )}
    </ColumnHead>
  )
}

/**
 * Choosing another trigger replaces the whole step with a new one, so its parameters go too.
 * Choosing the present one again does nothing, which keeps them. A key without an entry in
 * TRIGGER_FIELDS gets an empty list, and the matrix then draws nothing. The time zone loses its
 * underscores for display: America/New_York reads "America/New York".
 */
function TriggerSection({ builder, timezone }: { readonly builder: Builder; readonly timezone: string }) {
  const { trigger, setTrigger, setTriggerField, sourced, dateFields } = builder
  return (
    <ColumnHead icon={Zap} tone="blue" title="When">
      <CatalogPicker
        label="Trigger"
        options={TRIGGER_OPTIONS}
        value={trigger?.key ?? null}
        onChange={(key) => key !== trigger?.key && setTrigger(newTrigger(key))}
      />
      {trigger && (
        <FieldMatrix
          fields={TRIGGER_FIELDS[trigger.key] ?? []}
          values={triggerValues(trigger)}
          onChange={setTriggerField}
          sourcedOptions={sourced}
        />
      )}
      {trigger && <TriggerNote builder={builder} />}
      {trigger && isScheduledTriggerKey(trigger.key) && timezone && (
        <Note>Times are in the workspace's time zone, {timezone.replaceAll('_', ' ')}.</Note>
      )}
      {dateFields.error && trigger?.key === 'date_custom_field_arrives' && (
        <FailedNote busy={dateFields.isLoading} onRetry={() => void dateFields.refetch()}>
          {dateFields.error.message}
        </FailedNote>
      )}
    </ColumnHead>
  )
}

/** Says what the trigger's fields can't show. */
function TriggerNote({ builder: { trigger, sourced } }: { readonly builder: Builder }) {
  // The two date cases return before the general one, so at most one note is shown. `stored` is
  // the trigger as it was saved, and a name listed in `changed` no longer counts as stored.
  if (!trigger) return null
  const { key, params, stored, changed } = trigger
  if (key === 'date_is_before_after' && params.dateField === 'custom_field') {
    return <Note>It counts from a date field of its own. It stays so until you choose another date.</Note>
  }
  // A field that the scope offers is visible in the select and needs no note. Otherwise the note
  // uses `fieldName`, or the raw stored `field` when there is no name. Once `field` is in
  // `changed`, that fallback gives an empty string and, without a `fieldName`, the note
  // disappears. While the scope's date fields are undefined, the field counts as not offered.
  if (key === 'date_custom_field_arrives' && params.field) {
    const isOffered = sourced.scopeDateFields?.options.some(({ value }) => value === params.field)
    const name = params.fieldName || (stored && !changed.includes('field') ? params.field : '')
    return isOffered || !name ? null : <Note>It watches the date field “{name}”.</Note>
  }
  // Looks for stored parameters that are no plain text and haven't been changed. Stored tags such
  // as ['Echo', 'Balcony'] bring up the note, and it goes once `tags` is listed in `changed`. A
  // trigger without `stored` has nothing to hide. Scheduled triggers are left out whatever type
  // their values have.
  const isHidden = Object.entries(stored?.params ?? {}).some(
    ([name, value]) => typeof value !== 'string' && !changed.includes(name),
  )
  return isHidden && !isScheduledTriggerKey(key) ? <Note>{KEEPS_VALUES}</Note> : null
}

/**
 * A row with a `step` can be edited. One without it has only its stored form, and can be kept or
 * removed but not changed. Rows are found by `id`, not by place, so a removal doesn't shift an
 * edit onto a neighbour.
 */
function ConditionsSection({ builder }: { readonly builder: Builder }) {
  const { conditions, setConditions } = builder
  // Merges a partial row into the one with this id and marks it as edited. `isEdited` comes last
  // so that the patch can't unset it. The other rows keep their identity, and the array is a new
  // one, as React needs to notice the change.
  const change = (id: string, row: Partial<ConditionRow>) =>
    setConditions(conditions.map((one) => (one.id === id ? { ...one, ...row, isEdited: true } : one)))
  return (
    <ColumnHead icon={Filter} tone="gray" title="And if">
      {conditions.map((row) => (
        <StepFrame
          key={row.id}
          className="border-divider border-b pb-3"
          removeLabel="Remove condition"
          onRemove={() => setConditions(conditions.filter(({ id }) => id !== row.id))}
        >
          {row.step ? (
            <ConditionFields
              row={row}
              onChange={(step) => change(row.id, { step })}
              onReplace={(step) => change(row.id, { step, stored: undefined })}
              builder={builder}
            />
          ) : (
            <KeptCondition stored={row.stored} />
          )}
        </StepFrame>
      ))}
      <CatalogPicker
        label="New condition"
        options={CONDITION_OPTIONS}
        value={null}
        onChange={(key) => setConditions([...conditions, addedCondition(key)])}
      />
    </ColumnHead>
  )
}

type Step = NonNullable<ConditionRow['step']>
type ConditionFieldsProps = {
  readonly row: ConditionRow
  readonly builder: Builder
  readonly onChange: (step: Step) => void
  /**
   * For a condition of another kind. Unlike `onChange`, it also clears `stored`, since the saved
   * form belongs to the condition that was replaced.
   */
  readonly onReplace: (step: Step) => void
}

/**
 * Holds no state: the next step is worked out from the present one and handed up, and the section
 * writes it into its row. The note about hidden values is limited to persisted steps.
 */
function ConditionFields({ row: { step }, builder, onChange, onReplace }: ConditionFieldsProps) {
  // The section draws this only for rows with a step. The test is repeated because the whole row
  // is passed, and the compiler doesn't carry the narrowing over.
  if (!step) return null
  return (
    <>
      <CatalogPicker
        label="Condition"
        options={CONDITION_OPTIONS}
        value={step.key}
        onChange={(key) => key !== step.key && onReplace(newCondition(key))}
      />
      <FieldMatrix
        fields={CONDITION_FIELDS[step.key] ?? []}
        values={step.params}
        onChange={(key, text) => onChange(withConditionField(step, key, text))}
        sourcedOptions={builder.sourced}
      />
      {step.persisted && hasUnshowableParams(step, builder.sourced) && <Note>{KEEPS_VALUES}</Note>}
    </>
  )
}

/** A condition that has no fields here. */
function KeptCondition({ stored }: { readonly stored: unknown }) {
  // A translation that fails has a `reason`. So there are two kinds of row without fields: one
  // that is understood and saved unchanged, and one that has to be removed before the rule can be
  // saved.
  const isReadable = !('reason' in translateOne(stored))
  return (
    <div className="py-1">
      <p className="type-strong">{stepLabel(CONDITION_OPTIONS, conditionKeyOf(stored))}</p>
      <Note>
        {isReadable
          ? "This condition can't be edited here. It is saved as it is."
          : "This condition can't be read, so the automation never runs. Remove it to save."}
      </Note>
    </div>
  )
}

/**
 * The callbacks and the options are passed one by one instead of the whole builder. The memo
 * compares each prop by identity, so an object made anew on every render would defeat it.
 */
type ActionFieldsProps = Pick<Builder['actionRows'], 'remove' | 'update'> & {
  readonly row: ActionRow
  readonly sourced: Builder['sourced']
}

/** Memoised: a rule can have many actions, and every key press draws the builder anew. */
const ActionFields = memo(function ActionFields({ row: { id, step }, sourced, remove, update }: ActionFieldsProps) {
  // Edits go to `update` as a function of the present step, so they don't build on the step that
  // this render captured. Choosing another kind of action ignores the present step and starts from
  // a new one.
  return (
    <StepFrame removeLabel="Remove action" onRemove={() => remove(id)}>
      <CatalogPicker
        label="Action"
        options={ACTION_OPTIONS}
        value={step.key}
        onChange={(key) => key !== step.key && update(id, () => newAction(key, sourced))}
      />
      <FieldMatrix
        fields={ACTION_FIELDS[step.key] ?? []}
        values={actionValues(step)}
        onChange={(key, text) => update(id, (present) => withActionField(present, key, text))}
        sourcedOptions={sourced}
      />
      {hasHiddenValues(step) && <Note>{KEEPS_VALUES}</Note>}
      {!ACTION_FIELDS[step.key] && <Note>This action can't be edited here. It is saved as it is.</Note>}
    </StepFrame>
  )
})

/**
 * `remove` and `update` are handed on without a wrapper for each row. ActionFields adds the id
 * itself, so the memo can skip a row as long as its props keep their identity. The offer to create
 * a tags field needs both the missing flag and a known status, because its counts come from that
 * status.
 */
function ActionsSection({ builder }: { readonly builder: Builder }) {
  const { actionRows, sourced, tagsField } = builder
  const { rows, append, remove, update, move } = actionRows
  return (
    <ColumnHead icon={Play} tone="green" title="Then">
      {rows.length > 0 && (
        <div>
          <ActionList
            rows={rows}
            onMove={move}
            renderAction={(row) => <ActionFields {...{ row, sourced, remove, update }} />}
          />
        </div>
      )}
      <CatalogPicker
        label="New action"
        options={ACTION_OPTIONS}
        value={null}
        onChange={(key) => append(newAction(key, sourced))}
      />
      {tagsField.isMissing && tagsField.status && (
        <TagsFieldOffer
          totalLists={tagsField.status.totalLists}
          missingLists={tagsField.status.missingLists}
          creating={tagsField.creating}
          onCreate={() => void tagsField.createTagsField()}
        />
      )}
    </ColumnHead>
  )
}

/**
 * The sentence appears once there is a trigger. Conditions without an editable step are named by
 * the key of their stored form, so the sentence doesn't leave them out.
 */
function NameSection({ builder }: { readonly builder: Builder }) {
  const { name, setName, trigger, conditions, actionRows } = builder
  // Spaces around the name don't count. The input is only marked as invalid here, and the text
  // stays as typed.
  const isTooLong = name.trim().length > NAME_MAX
  return (
    <ColumnHead icon={PenLine} tone="gray" title="Name">
      {trigger && (
        <RecipeSentence
          triggerKey={trigger.key}
          conditionKeys={conditions.map(({ step, stored }) => step?.key ?? conditionKeyOf(stored))}
          actionKeys={actionRows.actions.map(({ key }) => key)}
        />
      )}
      <FoundationTextInput
        field={{ size: 'min-h-9 w-full' }}
        name="automation-name"
        aria-label="Name"
        aria-invalid={isTooLong || undefined}
        placeholder="Optional"
        autoComplete="off"
        dir="auto"
        value={name}
        onChange={(event) => setName(event.target.value)}
      />
    </ColumnHead>
  )
}

type StepFrameProps = {
  readonly className?: string
  readonly removeLabel: string
  readonly onRemove: () => void
  readonly children: ReactNode
}

/**
 * Used for conditions and actions alike, so both treat the focus in the same way after a removal.
 */
function StepFrame({ className, removeLabel, onRemove, children }: StepFrameProps) {
  const ref = useRef<HTMLDivElement>(null)
  // The section is looked up before `onRemove`, because afterwards the frame may be gone and the
  // ref empty. The picker is searched for inside the callback and not before, so that a button
  // removed with the step isn't chosen. The selector relies on CatalogPicker giving its button
  // that `aria-haspopup` value. When the last step goes, the picker for a new one is still there
  // to match.
  function remove() {
    const section = ref.current?.closest('section')
    onRemove()
    // The next picker takes the focus, which would be lost with the button.
    restoreFocus(() => section?.querySelector<HTMLElement>('[aria-haspopup="dialog"]'))
  }
  return (
    <div ref={ref} className={cx('flex items-start gap-1', className)}>
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-3">{children}</div>
      <IconButton label={removeLabel} onClick={remove}>
        <StripIcon icon={X} size={16} />
      </IconButton>
    </div>
  )
}

const Note = ({ children }: { readonly children: ReactNode }) => (
  <p className="text-secondary type-caption wrap-anywhere">{children}</p>
)
