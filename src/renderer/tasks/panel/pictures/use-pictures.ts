import { useEffect, useState } from 'react'

const AT_ONCE = 3

/** By picture id: its data address, or null when it can't be read. One that isn't read yet has no entry. */
export type PictureMap = ReadonlyMap<string, string | null>

const NONE: PictureMap = new Map()

/** Reads a task's pictures in order, a few at a time. */
export function usePictures(taskId: string, ids: readonly string[]): PictureMap {
  const [read, setRead] = useState({ taskId, pictures: NONE })
  const key = ids.join(',') // Every read of the detail brings a new array.

  useEffect(() => {
    const queue = key === '' ? [] : key.split(',')
    let isWanted = true
    async function readQueue() {
      for (let id = queue.shift(); id !== undefined; id = queue.shift()) {
        const entry = [id, await readPicture(taskId, id)] as const
        if (!isWanted) return
        setRead((now) => ({ taskId, pictures: new Map(now.taskId === taskId ? now.pictures : NONE).set(...entry) }))
      }
    }
    for (let reader = 0; reader < AT_ONCE; reader++) void readQueue()
    return () => {
      isWanted = false
    }
  }, [taskId, key])

  return read.taskId === taskId ? read.pictures : NONE
}

function readPicture(taskId: string, id: string): Promise<string | null> {
  return vemra.tasks.picture(taskId, id).catch((error) => {
    console.error('tasks.picture_failed', error)
    return null
  })
}
