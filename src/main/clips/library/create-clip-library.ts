import { CLIP_TITLE_MAX, clipIdOfMediaUrl, type LibraryClip } from '../../../bridge/clips/clip'
import { cutText } from '../../../bridge/cut-text'
import type { ClipSharing } from '../sharing/create-clip-sharing'
import { clipOf } from './clip-record'
import { clipPath, readableSize, readableSizes, removeSideFile } from './create-clip-files'
import type { ClipRepair } from './create-clip-repair'
import { type ClipIndex, NO_SUCH_CLIP } from './load-clip-index'
import { serveClipFile } from './serve-clip-file'

export type ClipRemoval = { readonly clipId: string; readonly fromVemra: boolean }

type Deps = {
  readonly index: ClipIndex
  readonly dir: string
  readonly trashItem: (path: string) => Promise<void>
  readonly showItemInFolder: (path: string) => void
  readonly sharing: Pick<ClipSharing, 'stateOf' | 'removeFromVemra' | 'forget'>
  readonly repair: ClipRepair
}

/** What pages see of the clips on this computer. It keeps no state of its own. */
export function createClipLibrary({ index, dir, trashItem, showItemInFolder, sharing, repair }: Deps) {
  function pathOf(clipId: string): string | null {
    const file = index.fileOf(clipId)
    return file === null ? null : clipPath(dir, file)
  }

  return {
    async list(): Promise<LibraryClip[]> {
      const clips = index.list()
      const sizes = await readableSizes(clips.map(({ id }) => pathOf(id)))
      // The share states are read last, so that they are no older than a change pushed meanwhile.
      return clips.map((clip, place) => ({ ...clip, fileMissing: !sizes[place], share: sharing.stateOf(clip.id) }))
    },

    async rename(clipId: string, typed: string) {
      const title = cutText(typed.trim(), CLIP_TITLE_MAX)
      if (title === '') throw new Error('A clip needs a title')
      return clipOf(await index.update(clipId, { title }))
    },

    async remove({ clipId, fromVemra }: ClipRemoval) {
      const path = pathOf(clipId)
      if (!path) return { status: 'not-found' } as const
      if (fromVemra) {
        const removed = await sharing.removeFromVemra(clipId)
        if (!removed.ok) return { status: 'failed-in-vemra', message: removed.message } as const
      } else {
        await sharing.forget(clipId)
      }
      await repair.settled(clipId) // Or the finished file would take the place of the trashed one.
      await removeSideFile(path) // First: if it fails, the clip is still listed and can be deleted again.
      if (readableSize(path) > 0) await trashItem(path)
      await index.remove(clipId)
      return { status: 'removed' } as const
    },

    showInFolder(clipId: string) {
      const path = pathOf(clipId)
      if (!path) throw new Error(NO_SUCH_CLIP)
      showItemInFolder(path)
    },

    /** The handler of the clip media scheme. */
    async media({ url, headers }: Request): Promise<Response> {
      const clipId = clipIdOfMediaUrl(url)
      if (clipId) await repair.ensure(clipId)
      const path = clipId && pathOf(clipId)
      return path ? serveClipFile(path, headers.get('range')) : new Response(null, { status: 404 })
    },
  }
}
