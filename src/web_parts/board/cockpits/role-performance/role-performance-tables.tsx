/*
 * Draws the two kinds of tables in the panel: one catalog with a row for each role, and for each
 * role a section with a row for each person. The catalog's role button reports the role's place,
 * which the section carries as a DOM mark, so both must be given the same list in the same order.
 * Rows and columns are memoized separately, so a changed highlight rebuilds rows but leaves
 * columns alone. The labor column exists only while salaries is exactly 'shown'. KPI columns are
 * matched to a person's results purely by position.
 */
import { useId, useMemo } from 'react'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { Table } from '../../../data-table/table'
import type { TableColumn } from '../../../data-table/table-model'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { CockpitMoneyCell, MutedMark } from '../shared/cockpit-cells'
import {
  formatPaceCell,
  formatRateCell,
  formatTarget,
  ROLE_PERFORMANCE_BELOW_TARGET,
  ROLE_PERFORMANCE_DEPARTED,
  ROLE_PERFORMANCE_EMPTY_ROLE,
  ROLE_PERFORMANCE_KPI_TARGETS,
  ROLE_PERFORMANCE_LABOR,
  ROLE_PERFORMANCE_NO_ACTIVITY,
  ROLE_PERFORMANCE_NO_KPIS,
  ROLE_PERFORMANCE_NO_RESULTS,
  ROLE_PERFORMANCE_ON_TARGET,
  ROLE_PERFORMANCE_PEOPLE,
  ROLE_PERFORMANCE_PERSON,
  ROLE_PERFORMANCE_ROLE,
  rolePerformanceMonthName,
  rolePerformancePersonLabel,
  roleStatusChips,
  roleSummaryLine,
} from './role-performance-copy'
import type {
  RolePerformanceCell,
  RolePerformanceKpi,
  RolePerformancePerson,
  RolePerformanceRole,
  RolePerformanceSummary,
  RolePerformanceView,
} from './role-performance-view'

/**
 * Caps the height of the catalog and of each section's table alike.
 */
const TABLE_MAX_HEIGHT_PX = 480
const FRAME_CLASS = 'overflow-hidden rounded-card border border-border'

/**
 * The index is the role's place in view.roles and travels with the row, so the button still opens
 * the right section if rows are ever shown in another order.
 */
type CatalogRow = { readonly id: string; readonly index: number; readonly role: RolePerformanceRole }

interface CatalogProps {
  readonly view: RolePerformanceView
  readonly onOpenSection: (index: number) => void
}

/** All roles with their targets. */
export function CapacityCockpitRolePerformanceCatalog({ view, onOpenSection }: CatalogProps) {
  // The panel passes a new function in each render. Reading it through the ref at click time keeps
  // it out of the column memo, which would otherwise be rebuilt every time.
  const latestOpen = useLatest(onOpenSection)
  // Ids are built from the place, because nothing in the view's schema makes role names unique.
  const rows = useMemo(() => view.roles.map((role, index) => ({ id: `role:${index}`, index, role })), [view])
  const columns = useMemo((): TableColumn<CatalogRow>[] => {
    const labor: TableColumn<CatalogRow> = {
      ...{ key: 'labor', header: ROLE_PERFORMANCE_LABOR, align: 'right', width: '110px' },
      // Labor may be missing as well as null; both reach the cell as null.
      cell: ({ role }) => <CockpitMoneyCell value={role.labor ?? null} />,
    }
    return [
      {
        ...{ key: 'role', header: ROLE_PERFORMANCE_ROLE, width: '180px' },
        cell: ({ role, index }) => (
          <button
            type="button"
            onClick={() => latestOpen.current(index)}
            className="max-w-full truncate rounded-tick text-left underline decoration-border underline-offset-4 type-strong hover:decoration-primary"
          >
            {role.name}
          </button>
        ),
      },
      {
        ...{ key: 'people', header: ROLE_PERFORMANCE_PEOPLE, align: 'right', width: '90px' },
        // Only a null count gets the muted mark. A role with 0 people shows 0, which a plain truth
        // test would have hidden.
        cell: ({ role }) => role.summary.people ?? <MutedMark />,
      },
      ...(view.salaries === 'shown' ? [labor] : []),
      {
        ...{ key: 'targets', header: ROLE_PERFORMANCE_KPI_TARGETS },
        cell: ({ role }) => <RolePerformanceTargets kpis={role.kpis} />,
      },
      {
        ...{ key: 'status', header: rolePerformanceMonthName(view.month) },
        cell: ({ role }) => <RolePerformanceStatus summary={role.summary} />,
      },
    ]
  }, [view.month, view.salaries, latestOpen])
  return (
    <div className={FRAME_CLASS}>
      <Table
        ariaLabel={ROLE_PERFORMANCE_ROLE}
        data={rows}
        columns={columns}
        getRowId={({ id }) => id}
        minWidth={760}
        rowHeight={56}
        maxHeight={TABLE_MAX_HEIGHT_PX}
        trailingFiller={false}
      />
    </div>
  )
}

function RolePerformanceTargets({ kpis }: { readonly kpis: readonly RolePerformanceKpi[] }) {
  // A role without readable KPIs arrives here with an empty list, since the view's schema drops
  // those it can't read.
  if (kpis.length === 0) return <span className="text-muted">{ROLE_PERFORMANCE_NO_KPIS}</span>
  return (
    <span className="flex flex-wrap gap-x-3 type-caption">
      {kpis.map((kpi) => (
        <span key={kpi.key}>
          {kpi.name} <strong className="font-semibold tabular-nums">{formatTarget(kpi)}</strong>
        </span>
      ))}
    </span>
  )
}

function RolePerformanceStatus({ summary }: { readonly summary: RolePerformanceSummary }) {
  const chips = roleStatusChips(summary)
  if (chips.length === 0) return <span className="text-muted">{ROLE_PERFORMANCE_NO_RESULTS}</span>
  // The tone serves as the key, so a summary may yield at most one chip for each tone.
  return (
    <span className="flex flex-wrap gap-1">
      {chips.map(({ label, tone }) => (
        <CapacityCockpitChip key={tone} label={label} tone={tone} />
      ))}
    </span>
  )
}

/**
 * The highlight is part of the row, so the cell and the row's class read the same value and the
 * columns needn't know about it.
 */
type PersonRow = { readonly id: string; readonly person: RolePerformancePerson; readonly isHighlighted: boolean }

interface SectionProps {
  readonly role: RolePerformanceRole
  readonly index: number
  /**
   * Any string is accepted, and any word other than 'shown' leaves the labor column out. The
   * person label receives it too.
   */
  readonly salaries: string
  readonly highlighted: ReadonlySet<string>
}

export function CapacityCockpitRolePerformanceSection({ role, index, salaries, highlighted }: SectionProps) {
  // Ties the section to its heading for screen readers. useId keeps the ids apart although several
  // sections stand on one page.
  const headingId = useId()
  const rows = useMemo(
    () =>
      role.people.map((person, place): PersonRow => {
        // A null person key means that nobody in the value table corresponds to this row, so it
        // can't be highlighted.
        const isHighlighted = person.person !== null && highlighted.has(person.person)
        // Built from the place, because the person key may be null and would then not identify the
        // row.
        return { id: `person:${place}`, person, isHighlighted }
      }),
    [role, highlighted],
  )
  // Depends on the role and salaries only: the KPIs decide how many columns there are, and the
  // role's name goes into the person labels.
  const columns = useMemo(() => sectionColumns(role, salaries), [role, salaries])
  return (
    <section data-rp-section={index} aria-labelledby={headingId} className="min-w-0 scroll-mt-4">
      <h3 id={headingId} tabIndex={-1} className="type-heading">
        {role.name}
      </h3>
      <p className="mt-0.5 mb-3 text-muted type-caption">{roleSummaryLine(role.summary)}</p>
      {role.people.length === 0 ? (
        <p className="text-secondary">{ROLE_PERFORMANCE_EMPTY_ROLE}</p>
      ) : (
        <div className={FRAME_CLASS}>
          <Table
            ariaLabel={role.name}
            data={rows}
            columns={columns}
            getRowId={({ id }) => id}
            rowClassName={({ isHighlighted }) =>
              isHighlighted ? 'bg-selected [--row-tint:var(--selected)]' : undefined
            }
            minColumnWidth={150}
            maxHeight={TABLE_MAX_HEIGHT_PX}
            trailingFiller={false}
            stickyLeadColumn
            readOnly
          />
        </div>
      )}
    </section>
  )
}

/**
 * Relies on kpis and each person's cells having the same order. The view's schema keeps them in
 * step by removing an unreadable KPI from both: with KPIs A, unreadable, C and cells a, b, c, what
 * arrives is A, C and a, c, so place 1 still finds c under C.
 */
function sectionColumns({ name, kpis }: RolePerformanceRole, salaries: string): TableColumn<PersonRow>[] {
  const labor: TableColumn<PersonRow> = {
    ...{ key: 'labor', header: ROLE_PERFORMANCE_LABOR, align: 'right', width: '110px' },
    // A missing labor figure is passed on as null, as in the catalog.
    cell: ({ person }) => <CockpitMoneyCell value={person.labor ?? null} />,
  }
  return [
    {
      ...{ key: 'person', header: ROLE_PERFORMANCE_PERSON, width: '200px' },
      cell: ({ person, isHighlighted }) => (
        <PersonLabel
          person={person}
          label={rolePerformancePersonLabel(person, name, salaries)}
          highlighted={isHighlighted}
        />
      ),
    },
    ...(salaries === 'shown' ? [labor] : []),
    ...kpis.map((kpi, place): TableColumn<PersonRow> => {
      const header = `${kpi.name}, target ${formatTarget(kpi)}`
      const cell = ({ person }: PersonRow) => {
        // A person with fewer cells than the role has KPIs gives undefined here, and the cell
        // stays empty instead of failing.
        const result = person.cells[place]
        return result && <RolePerformanceCellText cell={result} />
      }
      // The prefix keeps a KPI whose key happens to be 'person' or 'labor' from colliding with the
      // fixed columns.
      return { key: `kpi:${kpi.key}`, header, cell }
    }),
  ]
}

interface PersonLabelProps {
  readonly person: RolePerformancePerson
  readonly label: string
  readonly highlighted: boolean
}

/**
 * Carries the data-rp-person mark by which the panel finds the row to scroll to. Undefined leaves
 * an attribute out altogether, whereas React would write false as the text "false" on data and
 * aria attributes. A person without a key therefore has no mark.
 */
function PersonLabel({ person, label, highlighted }: PersonLabelProps) {
  return (
    <span
      data-rp-person={person.person ?? undefined}
      data-highlighted={highlighted || undefined}
      aria-current={highlighted || undefined}
      className="flex items-center gap-2 type-strong"
    >
      <span className="truncate" data-tip-cut>
        {label}
      </span>
      {person.departed && <CapacityCockpitChip label={ROLE_PERFORMANCE_DEPARTED} />}
    </span>
  )
}

/**
 * Handles the other kinds first, so that what remains is a rate. Its onTarget is optional and
 * tested against true and false separately: a rate of 84 with onTarget false gets the below-target
 * chip, and one without a verdict shows just its figure.
 */
function RolePerformanceCellText({ cell }: { readonly cell: RolePerformanceCell }) {
  if (cell.kind === 'no_activity') return <span className="text-muted">{ROLE_PERFORMANCE_NO_ACTIVITY}</span>
  if (cell.kind === 'unscored') return <span className="text-muted">{cell.label}</span>
  if (cell.kind === 'pace') return formatPaceCell(cell)
  return (
    <span className="flex items-center gap-2 tabular-nums">
      {formatRateCell(cell)}
      {cell.onTarget === true && <CapacityCockpitChip label={ROLE_PERFORMANCE_ON_TARGET} tone="good" />}
      {cell.onTarget === false && <CapacityCockpitChip label={ROLE_PERFORMANCE_BELOW_TARGET} tone="bad" />}
    </span>
  )
}
