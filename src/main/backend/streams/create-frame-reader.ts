import { createParser } from 'eventsource-parser'

/**
 * Cuts the bytes of a server-sent event stream into frames, wherever the chunks happen to end. Only a frame's data is
 * handed on; frames without data, such as keep-alive comments, are skipped.
 */
export function createFrameReader() {
  const decoder = new TextDecoder()
  const complete: string[] = []
  const parser = createParser({ onEvent: ({ data }) => void complete.push(data) })
  let charsRead = 0

  function feed(text: string): string[] {
    parser.feed(text)
    return complete.splice(0)
  }

  return {
    /** The data of every frame that this chunk completes. */
    push(chunk: Uint8Array): string[] {
      const text = decoder.decode(chunk, { stream: true })
      charsRead += text.length
      return feed(text)
    },

    /** Closes a last frame that lacks its blank line. A caller that follows the standard and drops it doesn't call this. */
    end: (): string[] => feed(`${decoder.decode()}\n\n`),

    charsRead: () => charsRead,
  }
}
