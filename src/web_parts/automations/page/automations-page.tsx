/*
 * Shows the rules of a place in a takeover and lays the builder over them when a rule is added or
 * edited. The place being looked at is kept apart from the place given by the caller, so that an
 * inherited rule can lead to the place that owns it and a button can lead back. An open builder
 * holds on to the place in which it was opened. What is written in it is kept as it changes and
 * found again on a later mount, until the builder is closed. A save raises a counter in the list's
 * key, which mounts the list afresh.
 */
import { ArrowLeft, Bot } from 'lucide-react'
import { useState } from 'react'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { Takeover } from '../../kit/overlays/takeover'
import { AutomationBuilder } from '../builder/automation-builder'
import type { WrittenRule } from '../builder/use-automation-builder'
import type { AutomationAgent, AutomationDestination } from '../recipe/automation-requests'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'
import { AutomationManage } from './automation-manage'
import { automationHomeLocation, locationKey, locationLabel } from './destinations'
import { useUnsavedRules } from './use-unsaved-rules'

type AutomationsPageProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly location: AutomationLocation
  readonly locationName: string
  readonly timezone: string
  readonly destinations?: readonly AutomationDestination[]
  /**
   * May be undefined, as it is until the agents have been read. `agentsFailed` tells a failed read
   * from one that is still under way.
   */
  readonly agents: readonly AutomationAgent[] | undefined
  readonly agentsFailed?: boolean
}

/** An open builder. It stays with the place in which it was opened. */
type Building = {
  /**
   * The builder's key. A new number gives a new builder with no state left from the one before.
   */
  readonly number: number
  readonly rule: AutomationRule | null
  readonly location: AutomationLocation
  readonly locationName: string
  /** What was written in it before its page was taken away. */
  readonly written?: WrittenRule
}

/** The rules of a place. The builder lies over them, and they keep their place below it. */
export function AutomationsPage(props: AutomationsPageProps) {
  const { open, onClose, location, locationName, timezone, destinations = [], agents, agentsFailed = false } = props
  // `place` is null while the page is closed, so opening and closing both count as a change of
  // place. `givenName` stands beside `name` because `name` may later be that of another place, and
  // a rename could then not be noticed.
  const given = { location, name: locationName, givenName: locationName, place: open ? locationKey(location) : null }
  // Starts equal to what is given, so the first render sees no change and a builder that was found
  // again stays open.
  const [view, setView] = useState(given)
  const [refreshes, setRefreshes] = useState(0)
  const unsaved = useUnsavedRules()
  /** Null while the builder is closed. Each opening is a new one. */
  const [building, setBuilding] = useState<Building | null>(() => {
    // Looks up by place, so a half-written rule comes back just where it was being written.
    const left = unsaved.find(location)
    return left ? { number: 0, ...left } : null
  })
  // Starts at 1 because a builder that was found again has number 0. The next ones get 1, 2 and so
  // on.
  const [openings, setOpenings] = useState(1)
  // Adjusts the state while rendering, so that the old place is not painted first. `setView` makes
  // both comparisons equal, which ends the repetition. A new name alone updates the view and
  // leaves the builder open.
  if (view.place !== given.place || view.givenName !== locationName) {
    setView(given)
    // Somebody may have renamed the place while a rule is half written.
    if (view.place !== given.place) setBuilding(null)
  }

  // Takes the place from `view`, not from the props. A rule that is added after following an
  // inherited one belongs to the place then shown.
  function build(rule: AutomationRule | null) {
    setOpenings(openings + 1)
    setBuilding({ number: openings, rule, location: view.location, locationName: view.name })
  }
  function openInherited(rule: AutomationRule) {
    const home = automationHomeLocation(rule)
    // `place` and `givenName` must be carried over. If they changed, the comparison above would
    // take it for a new place and undo the step at once.
    setView({ ...view, location: home, name: locationLabel(home, destinations, locationName) })
  }
  // Compares keys and not records, since one place can be described by records that name different
  // sets of ids.
  const isElsewhere = locationKey(view.location) !== locationKey(location)

  return (
    <>
      <Takeover
        open={open}
        onClose={onClose}
        title="Automations"
        titleContent={
          <span className="flex items-center gap-2">
            <StripIcon icon={Bot} size={18} />
            Automations
          </span>
        }
        footer={<FoundationButton onClick={onClose}>Done</FoundationButton>}
      >
        <div className="mx-auto grid w-full max-w-220 grid-cols-1 gap-4 px-8 pt-2 pb-8">
          <div className="flex min-w-0 items-center gap-3">
            {isElsewhere && (
              <FoundationButton size="sm" onClick={() => setView(given)}>
                <StripIcon icon={ArrowLeft} size={14} />
                {locationName}
              </FoundationButton>
            )}
            <p dir="auto" className="min-w-0 truncate type-page">
              {view.name}
            </p>
          </div>
          <AutomationManage
            key={`${refreshes} ${locationKey(view.location)}`}
            location={view.location}
            locationName={view.name}
            destinations={destinations}
            onAdd={() => build(null)}
            onEdit={build}
            onOpenInherited={openInherited}
            onLeave={onClose}
          />
        </div>
      </Takeover>
      {building && (
        <AutomationBuilder
          key={building.number}
          open={open}
          location={building.location}
          locationName={building.locationName}
          {...{ timezone, agents, agentsFailed }}
          rule={building.rule}
          written={building.written}
          onWritten={(rule, written) =>
            written ? unsaved.keep({ ...building, rule, written }) : unsaved.drop(building.location)
          }
          onClose={() => {
            // Without this, the rule that was just closed would open again at the next mount.
            unsaved.drop(building.location)
            setBuilding(null)
          }}
          onSaved={() => setRefreshes((count) => count + 1)}
        />
      )}
    </>
  )
}
