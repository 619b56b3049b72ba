/*
 * Answers a question about a call by matching patterns and words. One that fits a topic is
 * answered from the call's notes by fromNotes, and any other goes to fromTranscript, which ranks
 * the spoken lines. Both return the same shape, so writeAskAnswer can make a tool step and a text
 * step out of either, and offers the topics that were not asked about as next steps.
 */
import type { AgentScript } from '../../agents/agent-run'
import type { PlatformState } from '../../state'
import { clockOf, linesOf, spokenLineOf } from '../call-lines'
import { contentOf, type Findings } from '../call-scripts'
import type { RecordedCall } from '../create-call-history'

const MAX_QUOTES = 3
/**
 * Words of fewer than four letters never get this far, so they need no entry. Entries must be in
 * lower case, as the question is lowered before the test.
 */
const COMMON_WORDS =
  /^(about|call|does|from|have|said|tell|that|their|there|they|this|were|what|when|where|with|would)$/

type Topic = {
  readonly matches: RegExp
  readonly findings: keyof Findings
  readonly intro: string
  readonly none: string
  /** How the agent offers this topic as a next step. */
  readonly question: string
}

/** Questions that the call's notes answer. Any other is looked up in the transcript. */
const TOPICS: readonly Topic[] = [
  {
    matches: /decid|decision|agree/i,
    findings: 'decisions',
    intro: 'This is what was **decided**:',
    none: 'Nothing was decided in this call.',
    question: 'What was decided?',
  },
  {
    matches: /to-?do|next step|promise|who does|follow.?up/i,
    findings: 'todos',
    intro: 'These **to-dos** came out of the call:',
    none: 'Nobody took on a to-do in this call.',
    question: 'Who does what next?',
  },
  {
    matches: /block|risk|concern|worr/i,
    findings: 'blockers',
    intro: 'This could **hold things up**:',
    none: 'Nobody raised a concern in this call.',
    question: 'Were any concerns raised?',
  },
]

const GUIDES = [
  { matches: /panel|echo|cloth/i, link: '[our guide](https://guides.example.com/choosing-acoustic-panels)' },
  { matches: /noise map|microphone/i, link: '[our checklist](https://guides.example.com/measuring-on-site)' },
]

/** An answer made from what was really said in the call, so that every moment it cites is true. */
export function writeAskAnswer(state: PlatformState, call: RecordedCall, question: string): AgentScript {
  // The first match wins, so the order of TOPICS matters: “Who decided on the next step?” fits
  // both decisions and to-dos, and gets the decisions.
  const topic = TOPICS.find(({ matches }) => matches.test(question))
  const { tool, found, text } = topic ? fromNotes(state, call, topic) : fromTranscript(state, call, question)
  // The guide is chosen by the text of the answer, not by the question, so a quoted line about
  // cloth is enough to bring the link.
  const guide = GUIDES.find(({ matches }) => matches.test(text))
  return {
    steps: [
      { tool, args: { callId: call.id }, result: { items: found } },
      { text: guide ? `${text}\n\nThere is more on this in ${guide.link}.` : text },
    ],
    nextSteps: TOPICS.filter((other) => other !== topic).map((other) => other.question),
  }
}

function fromNotes(state: PlatformState, call: RecordedCall, { findings, intro, none }: Topic) {
  const lines = linesOf(state, call)
  const found = (call.notes === 'succeeded' ? contentOf(call)[findings] : []).map(({ text, line }) => {
    const spoken = spokenLineOf(lines, line)
    // A finding without a spoken line is still listed, only without a moment to jump to.
    return spoken ? `- ${text} [${clockOf(spoken.startMs)}]` : `- ${text}`
  })
  return { tool: 'read_call_notes', found, text: found.length > 0 ? `${intro}\n\n${found.join('\n')}` : none }
}

/** Quotes the lines that share most words with the question. A line that is itself a question brings its reply along. */
function fromTranscript(state: PlatformState, call: RecordedCall, question: string) {
  const lines = linesOf(state, call)
  // “What did she say about the ceiling lamps?” leaves ceiling and lamps. With no words left,
  // every line scores 0 and nothing is found.
  const words = (question.toLowerCase().match(/\p{L}{4,}/gu) ?? []).filter((word) => !COMMON_WORDS.test(word))
  // The first sort puts the best lines on top, and equal scores stay in the order of the call, so
  // the earlier line is kept. After the cut to three, the second sort restores the order of the
  // call. Replies are looked up last and need no shared word of their own; a question in the very
  // last line has no reply and is quoted itself.
  const found = lines
    .map((line, at) => ({ line, at, score: words.filter((word) => line.text.toLowerCase().includes(word)).length }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, MAX_QUOTES)
    .sort((a, b) => a.at - b.at)
    .map(({ line, at }) => (line.text.endsWith('?') ? (lines[at + 1] ?? line) : line))
    .map(({ speaker, startMs, text }) => `**${speaker ?? 'Somebody'}** at [${clockOf(startMs)}]: “${text}”`)
  // When a question and its reply both match, the reply is in found twice. The Set quotes it once.
  const text =
    found.length > 0
      ? `Here is what was said about that.\n\n${[...new Set(found)].join('\n\n')}`
      : 'I found nothing about that in the transcript. Try a word that was used in the call.'
  return { tool: 'search_transcript', found, text }
}
