import { Fragment, type Node, Slice } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'

export const IMAGE_NODE_NAME = 'image'

const ATTACHMENT_PATH_PREFIX = '/api/attachments/'
/** A relative address is resolved against it, to see whether it stays on its own origin. */
const SAME_ORIGIN_PROBE = 'https://same-origin.invalid'

/** Gives the picture to keep, or null to remove it. */
type PastePolicy = (image: Node, pageOrigin: string) => Node | null

/**
 * Passes every pasted picture through a policy, so that no later reader fetches an outside host because of a paste. It
 * works on the parsed nodes, which is where HTML, markdown and plain text all end up.
 */
export function pasteGuardPlugin(name: string, policy: PastePolicy): Plugin {
  return new Plugin({
    key: new PluginKey(name),
    props: {
      transformPasted(slice, view) {
        // A drag within the editor passes here too. It moves a stored picture, and must not lose it.
        if (view.dragging) return slice
        const content = stripImageNodes(slice.content, (image) => policy(image, window.location.origin))
        return content ? new Slice(content, slice.openStart, slice.openEnd) : slice
      },
    },
  })
}

export const stripEveryImage: PastePolicy = () => null

export const keepOwnAttachment: PastePolicy = (image, pageOrigin) => {
  const src = pastedAttachmentImagePath(image.attrs.src, pageOrigin)
  if (src === null) return null
  return src === image.attrs.src ? image : image.type.create({ ...image.attrs, src }, null, image.marks)
}

export function pastedAttachmentImagePath(src: unknown, pageOrigin: string): string | null {
  if (typeof src !== 'string') return null
  if (isAttachmentImageSrc(src)) return src
  if (pageOrigin === 'null' || /\\|%2f|%5c/i.test(src)) return null
  const address = URL.parse(src)
  return address?.origin === pageOrigin && isAttachmentImageSrc(address.pathname) ? address.pathname : null
}

function isAttachmentImageSrc(src: string): boolean {
  const address = src.startsWith('/') ? URL.parse(src, SAME_ORIGIN_PROBE) : null
  return address?.origin === SAME_ORIGIN_PROBE && address.pathname.startsWith(ATTACHMENT_PATH_PREFIX)
}

/** Null when no picture changed. */
function stripImageNodes(fragment: Fragment, keep: (image: Node) => Node | null): Fragment | null {
  const kept = fragment.content.map((node) => {
    if (node.type.name === IMAGE_NODE_NAME) return keep(node)
    const content = stripImageNodes(node.content, keep)
    return content ? node.copy(content) : node
  })
  if (kept.every((node, index) => node === fragment.child(index))) return null
  return Fragment.fromArray(kept.filter((node) => node !== null))
}
