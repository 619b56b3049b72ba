import { type RefObject, useState } from 'react'
import { useLatest } from '../../../renderer/shared/use-latest'
import type { AttributeOption } from '../attribute-picker'
import { reorderedStatusKeys } from '../status-vocabulary'
import type { StatusEdit } from './status-editor'

/** Which status's menu is open, which are being deleted, and how they move. Without an `edit` nothing is editable. */
export function useStatusOptionEdit(
  edit: StatusEdit | null,
  matches: readonly AttributeOption[],
  searchRef: RefObject<HTMLElement | null>,
) {
  const [side, setSide] = useState<string | null>(null)
  const [deleting, setDeleting] = useState<ReadonlySet<string>>(new Set())
  /** The new order isn't on screen yet, so the next move would take the wrong status. */
  const [isMoving, setMoving] = useState(false)
  const latestSide = useLatest(side)
  const editable = edit && new Set(edit.columns.map(({ key }) => key))
  const shownKeys = matches.map(({ value }) => value).filter((key) => editable?.has(key))

  function closeSide() {
    setSide(null)
    searchRef.current?.focus()
  }
  function toggleSide(key: string) {
    if (side === key) closeSide()
    else setSide(key)
  }

  async function remove(key: string) {
    if (!edit || deleting.has(key)) return
    setDeleting((keys) => new Set(keys).add(key))
    const isRemoved = await edit.editor.remove(key).catch(() => false)
    // Another status's menu may have been opened meanwhile.
    if (isRemoved && latestSide.current === key) closeSide()
    setDeleting((keys) => new Set([...keys].filter((other) => other !== key)))
  }

  async function reorder(moved: string, target: string) {
    if (!edit || deleting.size > 0 || isMoving) return
    const all = edit.columns.map(({ key }) => key)
    const next = reorderedStatusKeys(all, shownKeys, moved, target)
    if (!next) return
    setMoving(true)
    await edit.editor.reorder(next).catch(() => null)
    setMoving(false)
  }

  /** Gives the index of the row to which the status moves, or null when it stays. */
  function moveShown(index: number, step: 1 | -1): number | null {
    const key = matches[index]?.value
    if (key === undefined || deleting.size > 0 || isMoving) return null
    const at = shownKeys.indexOf(key)
    const neighbour = at < 0 ? undefined : shownKeys[at + step]
    if (neighbour === undefined) return null
    void reorder(key, neighbour)
    return matches.findIndex(({ value }) => value === neighbour)
  }

  return {
    editable,
    side,
    sideColumn: edit?.columns.find(({ key }) => key === side),
    toggleSide,
    closeSide,
    deleting,
    isMoving,
    remove,
    reorder,
    moveShown,
  }
}
