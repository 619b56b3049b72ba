import type { TaskPerson } from '../../../../bridge/tasks/task'
import type { FieldWrite, PanelField } from '../../../../bridge/tasks/task-fields'
import { TickBox } from '../../../shared/fields/tick-box'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { TaskIcon } from '../../common/task-icon'
import { fieldLabel } from '../../common/task-labels'
import { TaskDueMenu } from '../../pickers/date-menus'
import { PickerCard } from '../../pickers/picker-card'
import { CutText, PickerList, type PickerOption } from '../../pickers/picker-list'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { AssigneeFace, Choice } from '../../pickers/value-marks'
import { fieldShown } from '../../values/panel-field-values'
import { PanelIconButton } from '../panel-frame'
import { EmptyValue, focusRow, ValueButton, viewOnlyUnless } from '../panel-parts'
import { LinkValue, NumberValue, OutsideLink, TextValue } from './typed-values'

/** No option's value and no person's id is empty. */
const NONE_KEY = ''

type FieldOf<Type extends PanelField['type']> = Extract<PanelField, { type: Type }>
type EditorProps<Field = PanelField> = {
  readonly field: Field
  readonly people: readonly TaskPerson[]
  readonly today: string
  readonly canEdit: boolean
  readonly onSave: (value: FieldWrite) => void
}

/** The control of a custom field, by its type. */
export function FieldEditor({ field, ...props }: EditorProps) {
  switch (field.type) {
    case 'dropdown':
    case 'labels':
    case 'person':
    case 'date':
      return <PickedValue {...props} field={field} />
    case 'number':
    case 'money':
      return <NumberValue {...props} field={field} />
    case 'url':
      return <LinkValue {...props} field={field} />
    case 'files':
      return <FilesValue {...props} field={field} />
    case 'checkbox':
      return (
        <TickBox
          aria-label={field.name}
          checked={field.value}
          disabledReason={viewOnlyUnless(props.canEdit)}
          onChange={props.onSave}
        />
      )
    default:
      return <TextValue {...props} field={field} />
  }
}

type PickedField = FieldOf<'dropdown' | 'labels' | 'person' | 'date'>

function PickedValue({ field, people, today, canEdit, onSave }: EditorProps<PickedField>) {
  const { card, close, triggerProps } = useOpenMenu<'value'>()
  const shown = fieldShown(field, people)
  const options = field.type === 'date' ? [] : optionsOf(field, people)
  const chosen = options.filter(({ key, selected }) => selected && key !== NONE_KEY)

  function pickOne(value: string | null) {
    close()
    if (value !== field.value) onSave(value)
  }
  /** The menu of labels stays open, for the next one. */
  function pick(key: string) {
    if (field.type !== 'labels') return pickOne(key === NONE_KEY ? null : key)
    onSave(field.value.includes(key) ? field.value.filter((value) => value !== key) : [...field.value, key])
  }

  return (
    <>
      <ValueButton
        {...triggerProps('value')}
        aria-label={fieldLabel(field.name, shown ?? PANEL_COPY.none)}
        disabledReason={viewOnlyUnless(canEdit)}
        className="flex-wrap"
      >
        {chosen.map(({ key, content }) => (
          <span key={key} className="flex min-w-0 items-center gap-2">
            {content}{' '}
          </span>
        ))}
        {chosen.length === 0 && (shown ?? <EmptyValue />)}
      </ValueButton>
      {card && field.type === 'date' && (
        <TaskDueMenu {...card} label={field.name} day={field.value} today={today} onPick={pickOne} />
      )}
      {card && field.type !== 'date' && (
        <PickerCard {...card} label={field.name}>
          <PickerList
            label={field.name}
            searchLabel={PANEL_COPY.searchOptions}
            noMatch={PANEL_COPY.noOptions}
            multiple={field.type === 'labels'}
            groups={[{ label: null, options }]}
            onPick={pick}
          />
        </PickerCard>
      )}
    </>
  )
}

function optionsOf(field: FieldOf<'dropdown' | 'labels' | 'person'>, people: readonly TaskPerson[]): PickerOption[] {
  const picked = [field.value ?? NONE_KEY].flat()
  const none = { key: NONE_KEY, text: PANEL_COPY.none, selected: field.value === null }
  if (field.type === 'person') {
    const personOptions = people.map((person) => ({
      key: person.id,
      text: person.name,
      selected: picked.includes(person.id),
      content: (
        <>
          <AssigneeFace person={person} people={people} />
          <CutText>{person.name}</CutText>
        </>
      ),
    }))
    return [...personOptions, none]
  }
  // A label whose option was deleted stays listed, so that it can be taken off.
  const deleted =
    field.type === 'labels' ? picked.filter((one) => !field.options.some(({ value }) => value === one)) : []
  const choices = [...field.options, ...deleted.map((value) => ({ value, label: value, tone: null }))].map(
    (option) => ({
      key: option.value,
      text: option.label,
      selected: picked.includes(option.value),
      content: <Choice option={option} />,
    }),
  )
  return field.type === 'labels' ? choices : [...choices, none]
}

function FilesValue({ field: { value: files }, canEdit, onSave }: EditorProps<FieldOf<'files'>>) {
  return (
    <>
      {files.map((file) => (
        <span key={`${file.url} ${file.name}`} className="flex min-h-8 w-full items-center gap-1">
          <OutsideLink url={file.url} label={file.name} />
          {canEdit && (
            <PanelIconButton
              icon="close"
              label={PANEL_COPY.removeFile(file.name)}
              runAt={(currentTarget) => {
                focusRow({ currentTarget })
                onSave(files.filter((other) => other !== file))
              }}
            />
          )}
        </span>
      ))}
      <ValueButton disabledReason={viewOnlyUnless(canEdit) ?? PANEL_COPY.filesOnWeb} className="text-muted">
        <TaskIcon name="plus" className="size-3.5" />
        {PANEL_COPY.addFile}
      </ValueButton>
    </>
  )
}
