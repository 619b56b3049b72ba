import type { Definition, Nodes, Parents, Root } from 'mdast'
import type { VFile } from 'vfile'

/**
 * "- [4:05]: Budget", as agents write it, reads as the definition of a link, which shows as nothing. A definition that
 * no link uses is text. One of an address that stands by itself stays: the editor writes such links out, and leaves the
 * definition behind.
 */
export function remarkUnusedDefinitions() {
  return (tree: Root, file: VFile) => {
    const definitions: { readonly parent: Parents; readonly definition: Definition }[] = []
    const used = new Set<string>()
    const waiting: Nodes[] = [tree] // Not recursive: nesting has no bound.
    for (let node = waiting.pop(); node; node = waiting.pop()) {
      if (node.type === 'linkReference' || node.type === 'imageReference') used.add(node.identifier)
      if (!('children' in node)) continue
      for (const child of node.children) {
        if (child.type === 'definition') definitions.push({ parent: node, definition: child })
        waiting.push(child)
      }
    }
    for (const { parent, definition } of definitions) {
      if (used.has(definition.identifier) || (parent === tree && isAddress(definition.url))) continue
      const { start, end } = definition.position ?? {}
      const text = { type: 'text', value: String(file).slice(start?.offset, end?.offset) } as const
      const children: Nodes[] = parent.children
      children.splice(children.indexOf(definition), 1, { type: 'paragraph', children: [text] })
    }
  }
}

export const isAddress = (destination: string) => /^(?:[a-z][a-z\d+.-]*:|[./#])/i.test(destination)
