/*
 * Draws the menus from which a reader picks a filter value, a store, an attribution model, a
 * source or an account. The caller owns the choice: `value` ticks an item and names the button, a
 * pick goes out through `onChange`, and no state is kept here. Filters, stores and models share
 * `NamePicker`, while sources and accounts build their own menus because they need headings. For
 * filters, stores and accounts, `null` means all of them.
 */
import { Fragment } from 'react'
import { MenuSeparator } from '../../../kit/overlays/menu'
import { TRIPLE_WHALE_ATTRIBUTION_MODELS } from '../../blocks/triple-whale/channel-figures'
import { connectorIconPath } from '../../charts/presentation'
import type { A2uiSourceName, TripleWhaleAttributionModelId } from '../../contract/control-values'
import { groupBy } from '../../series/group-by'
import { ConnectorMark } from '../../views/marks/connector-mark'
import { A2UI_SOURCE_LABEL, A2UI_SOURCE_MENU_HEADER, BOARD_CONTROLS_COPY } from '../board-controls-copy'
import { storeNameOf } from '../picker-labels'
import { A2UI_SOURCE_ROWS } from '../source-rows'
import { ChoiceHeading, ChoiceItem, MenuPicker, PickerText } from './picker-button'

/** The pickers that are a menu. */

type PickerProps<Value> = {
  readonly id: string
  readonly label: string
  readonly value: Value
  readonly disabledReason: string
  readonly onChange: (value: Value) => void
}

/**
 * `buttonName` gets the caption and the shown name, `menuLabel` the caption alone. When left out,
 * both fall back to the wording for filters.
 */
type NamePickerProps<Value> = PickerProps<Value> & {
  readonly choices: readonly Value[]
  readonly nameOf: (choice: Value) => string
  readonly buttonName?: (label: string, shown: string) => string
  readonly menuLabel?: (label: string) => string
}

/** Its choices have a name and nothing else. */
function NamePicker<Value extends string | null>(props: NamePickerProps<Value>) {
  // `value` is named through `nameOf` without being looked up in `choices`, so a value that isn't
  // among them still shows on the button, with no item ticked.
  const { id, label, choices, value, nameOf, disabledReason, onChange } = props
  const { buttonName = BOARD_CONTROLS_COPY.filterButton, menuLabel = BOARD_CONTROLS_COPY.filterMenuLabel } = props
  return (
    <MenuPicker
      id={id}
      caption={label}
      name={buttonName(label, nameOf(value))}
      text={<PickerText>{nameOf(value)}</PickerText>}
      menuLabel={menuLabel(label)}
      disabledReason={disabledReason}
    >
      {choices.map((choice) => (
        <ChoiceItem key={choice} checked={choice === value} onPick={() => onChange(choice)}>
          {nameOf(choice)}
        </ChoiceItem>
      ))}
    </MenuPicker>
  )
}

type FilterPickerProps = PickerProps<string | null> & { readonly choices: readonly string[] }

export function A2uiFilterPicker({ choices, ...picker }: FilterPickerProps) {
  const nameOf = (choice: string | null) => choice ?? BOARD_CONTROLS_COPY.filterAll
  // `null` goes first, so the item for all values tops the menu and picking it clears the filter.
  return <NamePicker {...picker} choices={[null, ...choices]} nameOf={nameOf} />
}

type StorePickerProps = FilterPickerProps & { readonly names: Readonly<Record<string, string>> | undefined }

/**
 * The store's address is what is compared and handed on; `names` only changes what is shown.
 */
export function A2uiStorePicker({ choices, names, ...picker }: StorePickerProps) {
  return (
    <NamePicker
      {...picker}
      choices={[null, ...choices]}
      nameOf={(store) => storeNameOf(store, names)}
      buttonName={BOARD_CONTROLS_COPY.storeButton}
      menuLabel={BOARD_CONTROLS_COPY.storeMenuLabel}
    />
  )
}

type ModelPickerProps = PickerProps<TripleWhaleAttributionModelId> & {
  readonly choices: readonly TripleWhaleAttributionModelId[]
}

export function A2uiModelPicker(props: ModelPickerProps) {
  // No `null` is added here, unlike for filters and stores: one model is always in force, so the
  // menu holds just the given choices.
  return <NamePicker {...props} nameOf={(model) => TRIPLE_WHALE_ATTRIBUTION_MODELS[model].label} />
}

type SourcePickerProps = Omit<PickerProps<A2uiSourceName>, 'label'> & {
  readonly label?: string
  readonly choices: readonly A2uiSourceName[]
}

export function A2uiSourcePicker(props: SourcePickerProps) {
  const { id, label = A2UI_SOURCE_LABEL, choices, value, disabledReason, onChange } = props
  return (
    <MenuPicker
      id={id}
      caption={label}
      name={BOARD_CONTROLS_COPY.sourceButton(label, A2UI_SOURCE_ROWS[value].label)}
      text={<SourceName source={value} />}
      menuLabel={BOARD_CONTROLS_COPY.sourceMenuLabel}
      disabledReason={disabledReason}
    >
      <ChoiceHeading>{A2UI_SOURCE_MENU_HEADER}</ChoiceHeading>
      {choices.map((source, index) => {
        const { group, tag } = A2UI_SOURCE_ROWS[source]
        const previous = choices[index - 1]
        // A heading is drawn wherever the group differs from that of the entry before, so
        // `choices` has to keep a group's sources together: groups A, A, B give two headings, but
        // A, B, A give three. The first entry has none before it and so gets a heading.
        const isNewGroup = !previous || A2UI_SOURCE_ROWS[previous].group !== group
        return (
          <Fragment key={source}>
            {isNewGroup && <ChoiceHeading>{group}</ChoiceHeading>}
            <ChoiceItem checked={source === value} onPick={() => onChange(source)}>
              <span className="flex items-center gap-2">
                <SourceName source={source} />
                {tag && <span className="text-muted">{tag}</span>}
              </span>
            </ChoiceItem>
          </Fragment>
        )
      })}
    </MenuPicker>
  )
}

/**
 * Serves both the button and the menu items, so a source looks the same in either place.
 */
function SourceName({ source }: { readonly source: A2uiSourceName }) {
  const { label, connectorType } = A2UI_SOURCE_ROWS[source]
  return (
    <span className="inline-flex items-center gap-1.5">
      <ConnectorMark iconPath={connectorIconPath(connectorType)} size="xs" variant="bare" />
      {label}
    </span>
  )
}

export type AccountChoice = { readonly value: string; readonly label: string; readonly client?: string | undefined }

type AccountPickerProps = PickerProps<string | null> & {
  /** Says whose accounts they are. */
  readonly scopeLine: string
  readonly choices: readonly AccountChoice[]
}

export function A2uiAccountPicker(props: AccountPickerProps) {
  const { id, label, scopeLine, choices, value, disabledReason, onChange } = props
  // Gives `null` for all accounts, the label of an offered account, or the bare value of one that
  // isn't in `choices`. The text beside the button gets this `null` as it is, while the button
  // itself falls back to the wording for all accounts.
  const shownLabel = value === null ? null : (choices.find((choice) => choice.value === value)?.label ?? value)
  const shown = shownLabel ?? BOARD_CONTROLS_COPY.accountAll
  const groups = groupAccountsByClient(choices)
  // A single group needs no heading to tell it apart, so headings and client prefixes appear from
  // two groups on. An account without a client then stands under the no-client heading, without a
  // prefix.
  const hasGroups = groups.length > 1
  return (
    <div className="flex min-w-0 items-end gap-2">
      <MenuPicker
        id={id}
        caption={scopeLine}
        name={BOARD_CONTROLS_COPY.accountButton(label, shown)}
        text={<PickerText>{shown}</PickerText>}
        menuLabel={BOARD_CONTROLS_COPY.accountMenuLabel(label)}
        disabledReason={disabledReason}
      >
        <ChoiceItem checked={value === null} onPick={() => onChange(null)}>
          {BOARD_CONTROLS_COPY.accountAll}
        </ChoiceItem>
        {groups.map(({ name, accounts }) => (
          <Fragment key={name}>
            <MenuSeparator />
            {hasGroups && <ChoiceHeading>{name}</ChoiceHeading>}
            {accounts.map((account) => (
              <ChoiceItem key={account.value} checked={account.value === value} onPick={() => onChange(account.value)}>
                {hasGroups && account.client ? `${account.client} · ${account.label}` : account.label}
              </ChoiceItem>
            ))}
          </Fragment>
        ))}
      </MenuPicker>
      <span className="py-1.5 text-muted type-caption">{BOARD_CONTROLS_COPY.accountShowing(shownLabel)}</span>
    </div>
  )
}

/** In the order in which the clients' first accounts come. */
function groupAccountsByClient(choices: readonly AccountChoice[]) {
  // `||` rather than `??` sends an empty client name to the no-client group, too. Accounts of
  // clients B, A, B come out as group B with two accounts, then A with one.
  const groups = groupBy(choices, ({ client }) => client || BOARD_CONTROLS_COPY.accountNoClient)
  return [...groups].map(([name, accounts]) => ({ name, accounts }))
}
