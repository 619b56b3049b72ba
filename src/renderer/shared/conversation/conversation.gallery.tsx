/*
 * Shows the conversation controls side by side in their various states, with made-up data and no
 * real agent behind them. `Section` lays out the specimens, and the ask boxes among them all go
 * through `Box`, which holds the text so that one can type. The variants with files and with
 * suggestions add their own state and hand it to `Box` as props.
 */
import { useState } from 'react'
import { IconButton } from '../controls/icon-button'
import { OpenInVemra } from '../controls/open-in-vemra'
import { Pill } from '../controls/pill'
import { Specimen } from '../gallery/specimen'
import { CallsMockIcon } from '../icons/calls-mock-icon'
import { ReviewMessageLine } from '../states/review-message-line'
import { AgentMark } from './agent-mark'
import { AskBox, type AskBoxProps } from './ask-box'
import { ChatIcon } from './conversation-icons'
import { LatestButton } from './latest-button'
import { MessageLinks } from './message-links'

/**
 * Serves both the agent marks and the suggestion list, whose arrow key wraps at its length.
 */
const NAMES = ['Minutes', 'Survey', 'Tender']
const stopButton = (stopping: boolean) => ({ label: 'Stop', title: 'Stop this answer', stopping, onStop() {} })

export const TITLE = 'Conversations'

export function Section() {
  // The boxes with a `stop` are `sendBlocked` as well: `stop` only replaces the button, and Enter
  // in the field would still send.
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="the look “ask”: empty, and with text">
        <Box />
        <Box text="What did the architect say about the colour?" />
      </Specimen>
      <Specimen title="while an answer runs, and while it stops">
        <Box sendBlocked stop={stopButton(false)} />
        <Box sendBlocked stop={stopButton(true)} />
      </Specimen>
      <Specimen title="the look “product”: empty, and with files and tools">
        <Box look="product" />
        <BoxWithFiles />
      </Specimen>
      <Specimen title="with suggestions: end the text with @">
        <BoxWithSuggestions />
      </Specimen>
      <Specimen title="link cards">
        <MessageLinks markdown="https://guides.example.com/choosing-acoustic-panels https://www.example.org" />
      </Specimen>
      <Specimen title="agent marks, and the jump to the newest message">
        <AgentMark />
        {NAMES.map((name) => (
          <AgentMark key={name} name={name} />
        ))}
        <div className="relative h-13 w-40">
          <LatestButton onClick={() => {}} />
        </div>
      </Specimen>
      <Specimen title="the link to the web app, with and without a page">
        <OpenInVemra href="https://app.example.com/chat" />
        <OpenInVemra href={null} />
      </Specimen>
      <Specimen title="the message line">
        <ReviewMessageLine message={{ tone: 'success', text: 'Approved 3' }} />
        <ReviewMessageLine message={{ tone: 'info', text: 'This was decided already.' }} />
        <ReviewMessageLine message={{ tone: 'error', text: 'Couldn’t approve this. Try again.' }} />
      </Specimen>
    </div>
  )
}

/**
 * `props` are spread last, so whatever a caller passes wins. An owner that passes `value` and
 * `onChange` together takes the text over, and the state in here then goes unused.
 */
function Box({ text = '', ...props }: Partial<AskBoxProps> & { readonly text?: string }) {
  const [value, setValue] = useState(text)
  return (
    <div className="w-full">
      <AskBox
        label="Message"
        placeholder="Write a message"
        sendLabel="Send"
        sendBlocked={false}
        stop={null}
        value={value}
        onChange={setValue}
        onSend={() => setValue('')}
        {...props}
      />
    </div>
  )
}

function BoxWithFiles() {
  // Starts with a name so that the strip shows without a file being picked first.
  const [names, setNames] = useState(['balcony.png'])
  const strip = (
    <div className="flex flex-wrap gap-2">
      {names.map((name) => (
        <Pill key={name} tone="gray">
          {name}
        </Pill>
      ))}
    </div>
  )
  const tool = (label: string, icon: 'plus' | 'mic') => (
    <IconButton label={label} size="icon-small">
      <CallsMockIcon name={icon} className="size-4" />
    </IconButton>
  )
  return (
    <Box
      look="product"
      files={{
        strip,
        button: tool('Attach files', 'plus'),
        any: true,
        // New files replace the names shown instead of joining them. Only the names are kept, as
        // nothing is uploaded.
        onFiles: (files) => setNames(files.map(({ name }) => name)),
      }}
      tools={{
        start: (
          <IconButton label="Choose a model" size="icon-small">
            <ChatIcon />
          </IconButton>
        ),
        end: tool('Dictate', 'mic'),
      }}
    />
  )
}

function BoxWithSuggestions() {
  const [value, setValue] = useState('Hand this to @')
  const [active, setActive] = useState(0)
  // Derived from the text, so typing or deleting the "@" at the end opens or closes the list
  // without a state of its own.
  const isOpen = value.endsWith('@')

  // True tells `AskBox` that the list used the key: it then prevents the default and doesn't send.
  // With the list closed this returns false, and Enter sends as usual.
  function onKey({ key }: { readonly key: string }): boolean {
    if (isOpen && key === 'ArrowDown') setActive((active + 1) % NAMES.length)
    else if (isOpen && key === 'Enter') setValue(`${value}${NAMES[active]} `)
    else return false
    return true
  }

  // The focus stays in the textarea, so these ids are what links it to the list and to the active
  // option for screen readers. They must match the `id` attributes below.
  const open = isOpen ? { listId: 'suggestions', activeId: `suggestion-${active}` } : null
  return (
    <>
      {isOpen && (
        <div id="suggestions" role="listbox" aria-label="Agents" className="w-56 rounded-menu border border-border p-1">
          {NAMES.map((name, at) => (
            <div
              key={name}
              id={`suggestion-${at}`}
              role="option"
              tabIndex={-1}
              aria-selected={at === active}
              className="list-row rounded-control px-2 py-1.5"
            >
              {name}
            </div>
          ))}
        </div>
      )}
      <Box look="product" value={value} onChange={setValue} suggest={{ onKey, onCaret() {}, open }} />
    </>
  )
}
