/*
 * Draws production work as a grid of cards, with removed rows and, unless turned off, the default
 * and rate assumptions below. `ProductionHours` derives shared keys, row contexts and the remove
 * handler from the keys of `panels`, and gives each card its context by key and position. With an
 * editor in that context a card has a typed name and conflict prompts; without one its title is
 * plain text. Adding goes through a menu of teams, and the editor either takes the new row or
 * refuses it.
 */
import { memo, useMemo, useRef, useState } from 'react'
import { Menu, MenuItem } from '../../../../kit/overlays/menu'
import { DisabledButton } from '../../controls/read-only-controls'
import type { BoardEditor } from '../../editing/board-editor'
import { PRODUCTION_PANELS, type ProductionPanel } from '../../model/agency-input'
import type { BoardRemovedRow, OverrideTarget } from '../../overrides/leadership-override'
import type { BoardProduction, BoardProductionCard, BoardProductionLine } from '../../view/leadership-board-view'
import { PRODUCTION_TEAM_LABEL } from '../../view/production-section'
import { type BoardValueContext, focusFor } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { InlineConflicts } from '../cells/conflict-prompts'
import { TypedValue } from '../cells/marked-value'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel } from '../panels/board-panel'
import { LINE_CLASS, LINE_LABEL_CLASS, ProductionAssumptionBlock, ZelnorBudgetNotes } from '../panels/lines'
import { AddedNote } from '../rows/added-note'
import { memoRow } from '../rows/memo-row'
import { RemoveTool, useRemoveRow } from '../rows/remove-row'
import { REMOVED_PRODUCTION_HEADING, RemovedRows } from '../rows/removed-rows'
import { AddButton, AddError, useAddButtonRef } from '../rows/row-buttons'
import { ADD_PRODUCTION_FOCUS_KEY, DUPLICATE_ROW_TIP, sharedKeys } from '../rows/row-keys'
import { useRowContexts } from '../rows/use-row-contexts'

const ADD_ROW = 'Add person'
/**
 * The tip of the disabled add button whenever there is a `note`, even if the board has an editor.
 */
const ZELNOR_PRODUCTION_REASON = 'The budget sheet has no production hours, so nobody can be added here.'
export const PRODUCTION_DEFAULTS_HEADING = 'Defaults'
export const PRODUCTION_RATES_HEADING = 'Rates'
/**
 * The keys match the fields used in targets: 'person' from the heading and the two that
 * `TYPED_FIELDS` gives. Another typed field needs a label here as well.
 */
const PRODUCTION_FIELD_LABELS = {
  person: 'Name',
  demandHours: 'Demand in hours per month',
  capacityHours: 'Capacity in hours per month',
}
/** The lines that are typed in place, whatever the sheet lets people type. */
const TYPED_FIELDS: Partial<Readonly<Record<BoardProductionLine['key'], string>>> = {
  demand: 'demandHours',
  capacity: 'capacityHours',
}

type ProductionHoursProps = {
  readonly production: BoardProduction
  readonly removed: readonly BoardRemovedRow[]
  readonly ctx: BoardValueContext
  /** On a board that is drawn from the budget sheet: what doesn't apply. */
  readonly note?: string | undefined
  /**
   * Hides the defaults and the rates together; the cards and the removed rows stay.
   */
  readonly withoutAssumptions?: boolean
}

/** What the clients' work takes, by person, and what goes offshore. */
export const ProductionHours = memo(function ProductionHours(props: ProductionHoursProps) {
  const { production, removed, ctx, note, withoutAssumptions = false } = props
  const { panels, defaults, rates } = production
  const { editor, tip } = ctx
  // Keeps the order and the duplicates of `panels`, since `contextOf` is asked by key and index.
  const keys = useMemo(() => panels.map(({ key }) => key), [panels])
  // A card whose key is in this set gets a reason in `removeBlocked`, because removal goes by key
  // and couldn't tell two such cards apart.
  const shared = useMemo(() => sharedKeys(keys), [keys])
  // Gives each card a context of its own, so one card can be read-only while others on the same
  // board are edited.
  const contextOf = useRowContexts(keys, ctx, DUPLICATE_ROW_TIP.production)
  // Takes a key, not a card, so the same handler can go to all cards.
  const onRemove = useRemoveRow('production', keys, ADD_PRODUCTION_FOCUS_KEY, ctx)
  // Adding needs an editor and no `note`. With a note the tip is the budget reason; without one it
  // is the tip of the read-only board.
  const aside = (
    <>
      <SourceChip source="harvest" />
      {editor && note === undefined ? (
        <AddProductionRow editor={editor} />
      ) : (
        <DisabledButton primary tip={note === undefined ? tip : ZELNOR_PRODUCTION_REASON}>
          {ADD_ROW}
        </DisabledButton>
      )}
    </>
  )
  // When `panels` is empty the whole grid is left out, so no gap stays above the parts that
  // follow.
  return (
    <BoardPanel section="production" aside={aside}>
      {note !== undefined && <ZelnorBudgetNotes notes={[note]} />}
      {panels.length > 0 && (
        <div className="grid gap-4 @3xl:grid-cols-2">
          {panels.map((panel, at) => (
            <ProductionCard
              key={panel.id}
              panel={panel}
              ctx={contextOf(panel.key, at)}
              onRemove={onRemove}
              removeBlocked={shared.has(panel.key) ? DUPLICATE_ROW_TIP.production : null}
            />
          ))}
        </div>
      )}
      <RemovedRows heading={REMOVED_PRODUCTION_HEADING} rows={removed} editor={editor} tip={tip} />
      {!withoutAssumptions && (
        <div className="grid gap-x-8 gap-y-4 @3xl:grid-cols-2">
          <ProductionAssumptionBlock heading={PRODUCTION_DEFAULTS_HEADING} lines={defaults} ctx={ctx} />
          <ProductionAssumptionBlock heading={PRODUCTION_RATES_HEADING} lines={rates} ctx={ctx} />
        </div>
      )}
    </BoardPanel>
  )
})

/**
 * Only drawn with an editor, so its hooks and the refusal state begin anew when editing does.
 */
function AddProductionRow({ editor }: { readonly editor: BoardEditor }) {
  const [isOpen, setOpen] = useState(false)
  // Keeps the team that was refused, not the message, so that the reason can be asked for while
  // drawing. `addProductionRow` gives null when the row was added, which also clears an earlier
  // refusal.
  const [refused, setRefused] = useState<ProductionPanel | null>(null)
  // Does two jobs: it belongs to the add button's focus key, and the menu is anchored to it.
  const ref = useAddButtonRef(editor, ADD_PRODUCTION_FOCUS_KEY)
  return (
    <div className="grid justify-items-end gap-1">
      <AddButton buttonRef={ref} onPress={() => setOpen(!isOpen)} menu expanded={isOpen}>
        {ADD_ROW}
      </AddButton>
      <Menu
        anchorRef={ref}
        open={isOpen}
        onClose={() => setOpen(false)}
        ariaLabel={ADD_ROW}
        align="end"
        hugContent="default"
      >
        {PRODUCTION_PANELS.map((panel) => (
          <MenuItem key={panel} onSelect={() => setRefused(editor.addProductionRow(panel) === null ? null : panel)}>
            {PRODUCTION_TEAM_LABEL[panel]}
          </MenuItem>
        ))}
      </Menu>
      {/* Asked again each time, so that it goes once the other person has a name of their own. */}
      <AddError>{refused && editor.productionAddRefusal(refused)}</AddError>
    </div>
  )
}

type PanelProps = { readonly panel: BoardProductionCard; readonly ctx: BoardValueContext }
type ProductionCardProps = PanelProps & {
  readonly onRemove: (key: string) => void
  /** Why the card can't be removed. */
  readonly removeBlocked?: string | null
}

/**
 * `memoRow` learns from `productionRowOf` which row the card stands for, so the entity and key
 * there have to be those that `productionTarget` uses.
 */
const ProductionCard = memoRow(productionRowOf, function ProductionCard(props: ProductionCardProps) {
  const { panel, ctx, onRemove, removeBlocked = null } = props
  // `id` tells the cards apart on the page, while `key` names the row in targets, removal and
  // conflicts. Two cards may share a `key`, so it can't take the place of `id` as the React key.
  const { id, key, title, lines, bar } = panel
  const { editor } = ctx
  // Given to the conflict prompts as their scope, so it has to stay on the element that wraps the
  // whole card.
  const cardRef = useRef<HTMLDivElement>(null)
  return (
    <div
      ref={cardRef}
      data-production={id}
      data-production-key={key}
      className="group/row min-w-0 rounded-card border border-border p-3"
    >
      <div className="mb-1 flex min-h-8 items-start gap-2">
        {editor ? (
          <EditableHeading panel={panel} ctx={ctx} />
        ) : (
          <span dir="auto" data-tip-cut className="min-w-0 flex-1 truncate px-2 leading-7 type-strong">
            {title}
          </span>
        )}
        <AddedNote ctx={ctx} row={{ entity: 'production', key }} />
        <RemoveTool ctx={ctx} name={title} onRemove={() => onRemove(key)} blocked={removeBlocked} />
      </div>
      {lines.map((line) => (
        <ProductionLine key={line.key} line={line} panel={panel} ctx={ctx} />
      ))}
      {bar && (
        <div role="img" aria-label={bar.label} className="mx-2 mt-2 flex h-1.5 overflow-hidden rounded-full bg-border">
          <span className="bg-success" style={{ width: `${bar.inHousePct}%` }} />
          <span className="bg-destructive" style={{ width: `${bar.offshorePct}%` }} />
        </div>
      )}
      {editor && (
        <InlineConflicts
          entity="production"
          rowKey={key}
          name={title}
          labels={PRODUCTION_FIELD_LABELS}
          firstField="capacityHours"
          editor={editor}
          scope={cardRef}
        />
      )}
    </div>
  )
})

function productionRowOf({ panel }: ProductionCardProps) {
  return { entity: 'production', key: panel.key } as const
}

/**
 * The heading and the lines both build their targets here, so all typed values of a card have the
 * same entity and key.
 */
function productionTarget(key: string, field: string): OverrideTarget {
  return { entity: 'production', key, field }
}

function EditableHeading({ panel: { key, panel, title }, ctx }: PanelProps) {
  const target = productionTarget(key, 'person')
  // Undefined without an editor. Any string wins over `title`, even an empty one, so a cleared
  // name isn't filled with the title again.
  const shown = ctx.editor?.shown(target)
  // Stands as fixed text before the field, so only the person can be typed. It is also part of the
  // label, to tell the name fields of different teams apart.
  const team = PRODUCTION_TEAM_LABEL[panel]
  return (
    <div className="flex min-w-0 flex-1 flex-wrap items-start gap-x-1 pl-2 type-strong">
      <span className="leading-7">{team}</span>
      <TypedValue
        ctx={ctx}
        target={target}
        source="model"
        text={typeof shown === 'string' ? shown : title}
        label={`${team} person`}
        cellClassName="min-w-32 flex-1"
        focus={focusFor(ctx, key)}
      />
    </div>
  )
}

function ProductionLine({ line, panel, ctx }: PanelProps & { readonly line: BoardProductionLine }) {
  const { key, label, figure, unit } = line
  // The line 'demand' gives the field 'demandHours', and 'capacity' gives 'capacityHours'. Other
  // lines give undefined and are drawn as plain figures, with no way to type in them.
  const field = TYPED_FIELDS[key]
  return (
    <div data-line={key} className={LINE_CLASS}>
      <span className={LINE_LABEL_CLASS}>{label}</span>
      {field ? (
        <TypedValue
          ctx={ctx}
          target={productionTarget(panel.key, field)}
          source="model"
          text={figure.text}
          label={label}
          numeric
          width="w-16"
        />
      ) : (
        <FigureText figure={figure} className="pr-1.5 type-strong" />
      )}
      {/* Also without a unit, so that the figures stand in line. */}
      <span className="w-20 text-secondary type-caption">{unit}</span>
      <LeadershipChangeChip change={figure.change} />
    </div>
  )
}
