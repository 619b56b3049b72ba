// An editor's last save outlives the editor. These tables, by save address, keep it out of the next editor's way.
import { startTimer, within } from '../../../bridge/time/start-timer'

const mountCounts = new Map<string, number>()
const leavingSaves = new Map<string, Promise<unknown>>()

export function claimBriefMountGeneration(saveUrl: string): number {
  const generation = (mountCounts.get(saveUrl) ?? 0) + 1
  mountCounts.set(saveUrl, generation)
  return generation
}

export const hasNewerBriefEditor = (saveUrl: string, generation: number) => (mountCounts.get(saveUrl) ?? 0) > generation

export function trackLeavingSave(saveUrl: string, save: Promise<unknown>): void {
  const forget = () => leavingSaves.get(saveUrl) === settled && leavingSaves.delete(saveUrl)
  const settled: Promise<unknown> = save.then(forget, forget)
  leavingSaves.set(saveUrl, settled)
}

export async function waitForLeavingSave(saveUrl: string, capMs: number): Promise<void> {
  const save = leavingSaves.get(saveUrl)
  if (save) await within(save, capMs, startTimer)
}
