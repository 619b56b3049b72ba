/** What this plugin reads and writes of a markdown tree. */
type MarkdownNode = {
  type: string
  value?: string
  identifier?: string
  url?: string
  children?: MarkdownNode[]
  position?: { readonly start: Point; readonly end: Point }
}
type Point = { readonly offset?: number }

/**
 * "- [4:05]: Budget", as agents write it, reads as the definition of a link, which shows as nothing. A definition that
 * no link uses is text. One of an address that stands by itself stays: the editor writes such links out, and leaves the
 * definition behind.
 */
export function remarkUnusedDefinitions() {
  return (tree: MarkdownNode, file: { readonly value: unknown }) => {
    const definitions: { readonly parent: MarkdownNode; readonly definition: MarkdownNode }[] = []
    const used = new Set<string | undefined>()
    const waiting = [tree] // Not recursive: nesting has no bound.
    for (let node = waiting.pop(); node; node = waiting.pop()) {
      if (node.type === 'linkReference' || node.type === 'imageReference') used.add(node.identifier)
      for (const child of node.children ?? []) {
        if (child.type === 'definition') definitions.push({ parent: node, definition: child })
        waiting.push(child)
      }
    }
    for (const { parent, definition } of definitions) {
      const { identifier, url = '', position } = definition
      if (used.has(identifier) || (parent === tree && isAddress(url))) continue
      const value = String(file.value).slice(position?.start.offset, position?.end.offset)
      const paragraph = { type: 'paragraph', children: [{ type: 'text', value }] }
      parent.children = parent.children?.map((child) => (child === definition ? paragraph : child))
    }
  }
}

export const isAddress = (destination: string) => /^(?:[a-z][a-z\d+.-]*:|[./#])/i.test(destination)
