/*
 * Works out how many hours a week a person can take, and lets them be changed with the new number
 * showing before the server has answered. Choices lie in a map over the server's hours. Each is
 * entered as pending, then settled by a success or replaced by the earlier one after a failure.
 * New server hours clear the settled choices and leave the pending ones.
 */
import { useMemo, useState } from 'react'
import { WORKLOAD_V3_DEFAULT_CAPACITY_HOURS } from '../../../../bridge/tasks/workload'
import { withSubject } from '../../../../renderer/shared/navigation/late-notes'
import { beginWork } from '../../../../renderer/shared/unsent/begin-work'
import { holdUntilSent } from '../../../../renderer/shared/unsent/unsent-work'
import { useToast } from '../../../kit/overlays/toasts'
import { describeWriteFailure } from '../../../runtime/failures/describe-failure'
import { changeOk } from '../../../runtime/relay/request-ok'
import { WORKLOAD_REDESIGN_COPY } from '../workload-copy'

/** Where synced hours must come from to count. */
const SYNCED_ORIGINS = ['harvest', 'harvest_partial']

type HoursByUserId = Readonly<Record<string, number>>
type Choice = {
  readonly hours: number
  readonly pending: boolean
  /** What shows again if the save fails. A new read takes its place. */
  readonly before?: Choice
}
type Choices = ReadonlyMap<string, Choice>

/** A person's hours: those that were chosen, else the synced ones, else the default. */
export function weeklyCapacityHours(
  userId: string,
  synced: HoursByUserId,
  origin: string | undefined,
  stored: HoursByUserId = {},
): number {
  // Only own keys count, so an id that equals an inherited name such as `constructor` finds
  // nothing. A stored 0 is a real choice and wins over 40 synced hours, since `??` passes over
  // only null and undefined.
  const own = (hours: HoursByUserId) => (Object.hasOwn(hours, userId) ? hours[userId] : undefined)
  const trusted = SYNCED_ORIGINS.includes(origin ?? '') ? own(synced) : undefined
  return own(stored) ?? trusted ?? WORKLOAD_V3_DEFAULT_CAPACITY_HOURS
}

/** Weekly hours that are chosen here. They show at once, and lie over the server's until its next read has them. */
export function useWorkloadCapacity(spaceId: string, serverHours: HoursByUserId) {
  const { showToast } = useToast()
  const [choices, setChoices] = useState<Choices>(new Map())
  const [shownHours, setShownHours] = useState(serverHours)
  // Setting state here makes React render again before it paints the old choices. The comparison
  // is by identity, so callers must hand over the same object until there is a new read.
  if (serverHours !== shownHours) {
    setShownHours(serverHours)
    setChoices(new Map([...choices].flatMap(([id, { hours, pending }]) => (pending ? [[id, { hours, pending }]] : []))))
  }

  async function save(userId: string, hours: number, name: string) {
    // Works from the newest map, since saves for other people may have changed it during the wait.
    // Undefined removes the entry, and the server's hours show again.
    const set = (choiceAfter: (now: Choice | undefined) => Choice | undefined) =>
      setChoices((now) => {
        const choice = choiceAfter(now.get(userId))
        return new Map([...now].filter(([id]) => id !== userId).concat(choice ? [[userId, choice]] : []))
      })
    set((before) => ({ hours, pending: true, before }))
    // Must stay ahead of the first `await`: the user may have switched workspaces by the time an
    // answer comes.
    const { workspaceId } = beginWork()
    try {
      const path = `/api/spaces/${encodeURIComponent(spaceId)}/workload/capacity`
      await changeOk('PUT', path, workspaceId, { userId, weeklyHours: hours })
      set(() => ({ hours, pending: false }))
    } catch (error) {
      set((failed) => failed?.before)
      const { capacitySaveFailed, capacityMaybeSaved } = WORKLOAD_REDESIGN_COPY
      const options = { context: 'workload.set_capacity' }
      const message = describeWriteFailure(capacitySaveFailed, capacityMaybeSaved, error, options)
      showToast({ message: withSubject(message, name), tone: 'error' })
    }
  }

  return {
    storedByUserId: useMemo<HoursByUserId>(
      () => ({ ...serverHours, ...Object.fromEntries([...choices].map(([id, { hours }]) => [id, hours])) }),
      [serverHours, choices],
    ),
    savingUserIds: useMemo(() => new Set([...choices].flatMap(([id, { pending }]) => (pending ? id : []))), [choices]),
    choose(userId: string, hours: number, name: string) {
      // A choice for somebody whose save shows as pending does nothing. Saves for different people
      // may overlap.
      if (!choices.get(userId)?.pending) void holdUntilSent(save(userId, hours, name))
    },
  }
}
