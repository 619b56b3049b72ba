import { keptBriefsLoaded, keptBriefsNow, keptTexts } from './kept-briefs'
import { savesOf } from './kept-saves'
import { holdsText, type KeptTextState } from './kept-text-state'

/**
 * Somebody's only workspace has no id until they join a second one. The texts that they typed before then, or with an id
 * that is gone since, are looked for in the chosen workspace, and shown once it turns out to have their places.
 */
export async function findKeptHomes(): Promise<void> {
  await keptBriefsLoaded()
  const [workspace, session] = [keptTexts.workspace(), keptTexts.session()]
  if (workspace === null || session === null) return
  const isLooking = () => workspace === keptTexts.workspace() && session === keptTexts.session()
  const mayBeHere = (record: KeptTextState) =>
    record.workspace !== workspace && (record.workspace === '' || workspace === '') && !record.open && holdsText(record)

  for (const record of keptBriefsNow().filter(mayBeHere)) {
    const isHere = await isPlaceIn(record, workspace).catch((error) => {
      console.warn('tasks.kept_home_unread', error)
      return false
    })
    if (!isLooking()) return
    if (isHere) keptTexts.moveKeptBrief(record, workspace)
  }
}

async function isPlaceIn(record: KeptTextState, workspace: string): Promise<boolean> {
  const saves = savesOf(record)
  if (saves) return saves.isIn(record, workspace)
  return (await vemra.tasks.detail(record.placeId, workspace || undefined)).status === 'ok'
}
