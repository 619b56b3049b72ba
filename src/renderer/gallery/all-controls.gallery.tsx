/*
 * Lays out one table of controls, with a row for each control and its look at rest, chosen, held
 * back or busy passed to StateRow as ready elements. Rows whose markup differs only by data come
 * from BUTTONS or a short inline list, and the rest are written out. Controls that need an id, a
 * panel or a menu object around them get a small component below Section, so that each cell has
 * its own. Controlled samples take fixed values and a handler that does nothing, so no change is
 * stored here. The gallery page finds the module by its path and reads TITLE and Section from it.
 */
import { type ReactNode, useId } from 'react'
import { Button } from '../shared/controls/button'
import type { ButtonVariant } from '../shared/controls/button-class'
import { ChoicePill, FilterChip, SetFilterChip } from '../shared/controls/chips'
import { IconButton } from '../shared/controls/icon-button'
import { SegmentedRadio } from '../shared/controls/segmented-radio'
import { SegmentedTabs } from '../shared/controls/segmented-tabs'
import { SearchField } from '../shared/fields/search-field'
import { Switch } from '../shared/fields/switch'
import { TextField } from '../shared/fields/text-field'
import { RadioButton, TickBox } from '../shared/fields/tick-box'
import { CallIcon } from '../shared/icons/call-icon'
import { type MenuAction, MenuItem } from '../shared/overlays/popup-menu'
import { usePopupMenu } from '../shared/overlays/use-popup-menu'
import { StateRow, StateTable } from './state-table'

/**
 * Given as disabledReason wherever a held-back sample takes a reason. The text field, search field
 * and switch take a plain disabled instead, and the menu row brings a shorter reason of its own.
 */
const WHY = 'Only people who manage the workspace can change this.'
/**
 * Stands in for every change, remove and select handler, so a sample's checked or value prop stays
 * what its cell passed.
 */
const noop = () => {}

/**
 * The component text is both the row's name and its React key, so it must differ in each entry.
 * Labels may repeat, as "Delete list" does. The link variant has its own row in Section because it
 * is shown without the bar size.
 */
const BUTTONS: readonly { component: string; variant: ButtonVariant; label: string }[] = [
  { component: 'Main button', variant: 'primary', label: 'Create list' },
  { component: 'Button', variant: 'secondary', label: 'Cancel' },
  { component: 'Delete', variant: 'delete', label: 'Delete list' },
  { component: 'Delete, asked', variant: 'confirm-delete', label: 'Delete list' },
]

/**
 * Shown as the heading over Section. The page reads it by this exact name through a glob whose
 * type is asserted and not checked, so a rename would compile and leave the heading empty.
 */
export const TITLE = 'Every control in every state'

/**
 * Calls no hooks itself: ids and menu state belong to the helper components, which keeps them
 * separate for each cell. A state that a control isn't shown in is simply left out of its
 * StateRow, as busy is for the tick box.
 */
export function Section() {
  return (
    <StateTable>
      {BUTTONS.map(({ component, variant, label }) => {
        // The const assertion keeps size as the literal 'bar', where a plain object would widen it
        // to string. Passing the label as children lets the three buttons of a row share one
        // spread and differ by a single prop.
        const given = { variant, size: 'bar', children: label } as const
        return (
          <StateRow
            key={component}
            component={component}
            rest={<Button {...given} />}
            heldBack={<Button {...given} disabledReason={WHY} />}
            busy={<Button {...given} busy />}
          />
        )
      })}
      <StateRow
        component="Link"
        rest={<Button variant="link">Log in</Button>}
        heldBack={
          <Button variant="link" disabledReason={WHY}>
            Log in
          </Button>
        }
        busy={
          <Button variant="link" busy>
            Log in
          </Button>
        }
      />
      <StateRow
        component="Icon button"
        rest={<IconButton label="Search">{SEARCH}</IconButton>}
        chosen={
          <IconButton label="Search" aria-pressed>
            {SEARCH}
          </IconButton>
        }
        heldBack={
          <IconButton label="Search" disabledReason={WHY}>
            {SEARCH}
          </IconButton>
        }
        busy={
          <IconButton label="Search" busy>
            {SEARCH}
          </IconButton>
        }
      />
      <StateRow
        component="Field"
        rest={<TextField label="Name" placeholder="Autumn fair" className="w-32" />}
        chosen={<TextField label="Name" defaultValue="Autumn fair" className="w-32" />}
        heldBack={<TextField label="Name" defaultValue="Autumn fair" disabled className="w-32" />}
        busy={<TextField label="Address" defaultValue="fair@" error="Not a full address." className="w-32" />}
      />
      <StateRow
        component="Search field"
        rest={<SearchField label="Search" placeholder="Search" value="" onChange={noop} className="w-32" />}
        chosen={<SearchField label="Search" value="fair" onChange={noop} className="w-32" />}
        heldBack={<SearchField label="Search" value="fair" onChange={noop} disabled className="w-32" />}
      />
      <StateRow
        component="Tick box"
        rest={<TickBox checked={false} onChange={noop} aria-label="Summary" />}
        chosen={
          <span className="flex gap-3">
            <TickBox checked onChange={noop} aria-label="Summary" />
            <TickBox checked="mixed" onChange={noop} aria-label="Some" />
          </span>
        }
        heldBack={<TickBox checked onChange={noop} disabledReason={WHY} aria-label="Summary" />}
      />
      <StateRow
        component="Radio button"
        rest={<RadioButton checked={false} onChange={noop} aria-label="Weekly" />}
        chosen={<RadioButton checked onChange={noop} aria-label="Weekly" />}
        heldBack={<RadioButton checked={false} onChange={noop} disabledReason={WHY} aria-label="Weekly" />}
      />
      <StateRow
        component="Switch"
        rest={<NamedSwitch />}
        chosen={<NamedSwitch checked />}
        heldBack={<NamedSwitch checked disabled />}
      />
      {(['underline', 'pill'] as const).map((appearance) => (
        <StateRow
          key={appearance}
          component={appearance === 'pill' ? 'Tab in a card' : 'Tab'}
          rest={<OneTab appearance={appearance} />}
          chosen={<OneTab appearance={appearance} chosen />}
          heldBack={<OneTab appearance={appearance} disabledReason={WHY} />}
        />
      ))}
      <StateRow
        component="Segments"
        rest={<Segments />}
        chosen={<Segments value="week" />}
        heldBack={<Segments why={WHY} />}
      />
      <StateRow
        component="Filter"
        rest={<FilterChip>Due</FilterChip>}
        chosen={
          <SetFilterChip removeLabel="Remove Due" onRemove={noop}>
            Due
          </SetFilterChip>
        }
        heldBack={<FilterChip disabledReason={WHY}>Due</FilterChip>}
      />
      <StateRow
        component="Choice"
        rest={<ChoicePill chosen={false}>Month</ChoicePill>}
        chosen={<ChoicePill chosen>Month</ChoicePill>}
        heldBack={
          <ChoicePill chosen={false} disabledReason={WHY}>
            Month
          </ChoicePill>
        }
        busy={
          <ChoicePill chosen busy>
            Month
          </ChoicePill>
        }
      />
      <StateRow
        component="Row"
        rest={<Row />}
        chosen={<Row data-selected="true" />}
        heldBack={<Row data-dragging="true">Dragged</Row>}
      />
      <StateRow
        component="Menu row"
        rest={<MenuRow label="Copy link" />}
        chosen={<MenuRow label="Copy link" checked />}
        heldBack={<MenuRow label="Copy link" disabledReason="For members only." />}
      />
      <StateRow component="Its delete" rest={<MenuRow label="Delete" tone="danger" />} />
    </StateTable>
  )
}

/**
 * One element serves all four icon button cells. That works because a React element is only a
 * description, and each place it is used gets its own DOM nodes. It can stand below Section
 * because Section reads it while rendering, after the module has finished loading.
 */
const SEARCH = <CallIcon name="search" className="size-4" />

/**
 * Names the switch through a label that is hidden from sight but read by screen readers. The id
 * comes from useId because three of these stand in one row, and with a fixed id the labels would
 * all point at the same element. Leaving out checked gives false, not undefined, so the switch
 * gets a definite value.
 */
function NamedSwitch({ checked = false, disabled }: { checked?: boolean; disabled?: boolean }) {
  const id = useId()
  return (
    <label htmlFor={id}>
      <span className="sr-only">Reminders</span>
      <Switch id={id} checked={checked} disabled={disabled} onChange={noop} />
    </label>
  )
}

/**
 * The two appearances are the ones Section maps over to make its tab rows. The reason goes on the
 * tab's own entry, not on the tab list.
 */
type OneTabProps = { appearance: 'underline' | 'pill'; chosen?: boolean; disabledReason?: string }

/**
 * Shows a single tab, which still needs a tab list around it and a panel to refer to. One
 * generated id serves as the tab's id and as the stem of both DOM ids: for an id of x, the tab is
 * x-tab and the hidden, empty panel is x-panel. With chosen set, activeId equals that id, which
 * makes the tab the active one.
 */
function OneTab({ appearance, chosen, disabledReason }: OneTabProps) {
  const id = useId()
  return (
    <>
      <SegmentedTabs
        tabs={[{ id, label: 'Mentions', trailing: 4, disabledReason }]}
        activeId={chosen ? id : ''}
        onChange={noop}
        ariaLabel="Views"
        tabDomId={() => `${id}-tab`}
        panelDomId={() => `${id}-panel`}
        appearance={appearance}
      />
      <div role="tabpanel" id={`${id}-panel`} aria-labelledby={`${id}-tab`} hidden />
    </>
  )
}

/**
 * A reason applies to single options here, so holding the whole control back means putting the
 * same reason on both. Without one, disabledReason is undefined on each. A value of "week" matches
 * the first option.
 */
function Segments({ value = '', why }: { value?: string; why?: string }) {
  const options = [
    { value: 'week', label: 'Week', disabledReason: why },
    { value: 'month', label: 'Month', disabledReason: why },
  ]
  return <SegmentedRadio label="Span" options={options} value={value} onChange={noop} />
}

/**
 * The index signature lets a caller pass data attributes with string values, and those land on the
 * outer div. Row with data-dragging="true" and the text "Dragged" puts the attribute on the div
 * and replaces "Press kit". The spread comes before className, so the row's own classes are kept.
 */
function Row({ children = 'Press kit', ...given }: { children?: ReactNode; [state: `data-${string}`]: string }) {
  return (
    <div {...given} className="list-row flex h-10 items-center gap-2 rounded-control px-2">
      <span className="flex-1">{children}</span>
      <span data-row-actions className="flex">
        <CallIcon name="more" className="size-4" />
      </span>
      <span className="text-muted type-caption">5m</span>
    </div>
  )
}

/**
 * Draws a menu with one row directly in the cell instead of opening it over the page. The type
 * leaves out onSelect because the sample supplies one that does nothing. The item is spread last,
 * so a field it shares with the props before it wins.
 */
function MenuRow(item: Omit<MenuAction, 'onSelect'>) {
  // MenuItem needs a menu object even though nothing here opens a menu. The count of 1 goes with
  // the only item, at index 0.
  const menu = usePopupMenu({ itemCount: 1, align: 'left' })
  return (
    <div role="menu" aria-label={item.label} className="w-36 rounded-menu border border-border bg-elevated py-1">
      <MenuItem menu={menu} index={0} onSelect={noop} icon={<CallIcon name="copy" />} {...item} />
    </div>
  )
}
