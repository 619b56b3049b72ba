/** What this plugin reads and writes of a markdown tree. */
type MarkdownNode = { type: string; value?: string; children?: MarkdownNode[] }

const BLOCKS_WITH_PARAGRAPHS = new Set(['blockquote', 'list', 'listItem', 'footnoteDefinition'])

/** Raw markup shows as text. Where it stands by itself, it becomes a paragraph, so that `remarkBreaks` keeps its lines. */
export function remarkRawMarkup() {
  return wrapMarkup
}

function wrapMarkup(parent: MarkdownNode): void {
  parent.children = parent.children?.map((child) => {
    if (child.type === 'html') return { type: 'paragraph', children: [{ type: 'text', value: child.value }] }
    if (BLOCKS_WITH_PARAGRAPHS.has(child.type)) wrapMarkup(child)
    return child
  })
}
