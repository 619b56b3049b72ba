import { Node as NodeExtension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import type { NodeView } from '@tiptap/pm/view'
import { cortexPictureOf } from '../../../bridge/cortex/cortex-picture'
import { MARKDOWN_IMAGE_ATTRIBUTE } from '../document-body'
import type { MarkdownWriter } from '../markdown/node-writers'
import { type ImageUploader, imageUploadPlugin } from './image-upload-plugin'
import { IMAGE_NODE_NAME, keepOwnAttachment, pasteGuardPlugin, stripEveryImage } from './paste-guard'
import { renderFallback } from './picture-chips'

/** Holds a picture through a load and a save, wherever it points. Each surface adds how it is shown and pasted. */
export const ImageNode = NodeExtension.create({
  name: IMAGE_NODE_NAME,
  group: 'inline',
  inline: true,
  atom: true,

  addAttributes: () => ({ src: textAttribute('src'), alt: textAttribute('alt'), title: textAttribute('title') }),
  parseHTML: () => [{ tag: 'img[src]' }],
  renderHTML: ({ HTMLAttributes }) => ['img', { ...HTMLAttributes, [MARKDOWN_IMAGE_ATTRIBUTE]: '' }],
  addStorage: () => ({ markdown: { serialize: serializeImage } }),
})

/** A picture in a document or a brief. */
export const MarkdownImage = ImageNode.extend<{ imageUpload: ImageUploader | null }>({
  addOptions: () => ({ imageUpload: null }),
  addNodeView: () => (props) => imageView(props.node),

  addProseMirrorPlugins() {
    const { imageUpload } = this.options
    const guard = pasteGuardPlugin('markdownImagePasteGuard', imageUpload ? keepOwnAttachment : stripEveryImage)
    return imageUpload ? [guard, imageUploadPlugin(imageUpload)] : [guard]
  },
})

/** Tiptap's own reading would turn the alternative text "2024" into a number. */
function textAttribute(name: string) {
  return { default: null, parseHTML: (element: HTMLElement) => element.getAttribute(name) }
}

function serializeImage(state: MarkdownWriter, { attrs: { src, alt, title } }: Node) {
  const label = state.esc(alt ?? '')
  if (!src) return state.write(label)
  state.write(`![${label}](${serializeDestination(src)}${title ? ` "${title.replace(/"/g, '\\"')}"` : ''})`)
}

const serializeDestination = (src: string) => src.replace(/[()]/g, '\\$&')

/** The fallback, like a swapped address, changes only what is shown: the node is saved as it was. */
function imageView(node: Node): NodeView {
  const { src, alt, title } = node.attrs
  const dom = Object.assign(document.createElement('span'), { className: 'document-picture' })
  const image = dom.appendChild(document.createElement('img'))
  image.addEventListener('error', () => dom.replaceChildren(renderFallback(alt)), { once: true })
  image.setAttribute(MARKDOWN_IMAGE_ATTRIBUTE, '')
  if (alt !== null) image.alt = alt
  if (title !== null) image.title = title
  // The page can't load a stored picture, and trying would fail it. `showCortexPictures` finds it by this attribute.
  if (cortexPictureOf(src)) image.dataset.vemraSrc = src
  else if (src !== null) image.src = src

  return { dom, update: (next) => sameImageAttrs(node, next), ignoreMutation: ({ type }) => type !== 'selection' }
}

function sameImageAttrs(a: Node, b: Node): boolean {
  return a.type === b.type && ['src', 'alt', 'title'].every((name) => a.attrs[name] === b.attrs[name])
}
