/** What this plugin reads and writes of a markdown tree. */
type MarkdownNode = {
  type: string
  value?: string
  children?: MarkdownNode[]
  data?: { hName: string }
}

const MOMENT = /\[(\d{1,2}:[0-5]\d(?::[0-5]\d)?)\]/

/** Turns the moments of a call, such as [4:05], into `time` elements, wherever they don't stand in a link or in code. */
export function remarkCallMoments() {
  return splitTexts
}

function splitTexts(parent: MarkdownNode): void {
  parent.children = parent.children?.flatMap((child) => {
    if (child.type === 'text') return splitMoments(child.value ?? '')
    if (child.type !== 'link' && child.type !== 'linkReference') splitTexts(child)
    return [child]
  })
}

/** The text and its moments in turn. */
function splitMoments(text: string): MarkdownNode[] {
  return text.split(MOMENT).flatMap((value, at): MarkdownNode[] => {
    const piece = { type: 'text', value }
    if (at % 2 === 1) return [{ type: 'callMoment', data: { hName: 'time' }, children: [piece] }]
    return value ? [piece] : []
  })
}
