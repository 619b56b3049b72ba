/*
 * Holds the ready-made forms that a new form can start from, and turns a choice into what is
 * needed to create it. A template's key leads to its name and questions, which are joined with the
 * id of the list the form belongs to. Its icon is stored only as a name, and is resolved to a
 * component separately, so the templates themselves stay plain data.
 */
import { Bug, ClipboardList, Lightbulb, type LucideIcon, MessageSquareText, ShoppingCart, UserPlus } from 'lucide-react'
import type { ComponentType } from 'react'
import { VemraMark } from '../../../renderer/shared/icons/vemra-logo'

type FormIconName = 'mark' | 'clipboard' | 'idea' | 'bug' | 'feedback' | 'person' | 'order'
/**
 * `required` is either true or left out, never false. Among the templates here, only the dropdown
 * brings options.
 */
type Question = { readonly label: string; readonly type: string; readonly required?: true; readonly options?: string[] }

export type FormTemplate = {
  /**
   * Has to be unique, since a lookup takes the first match.
   */
  readonly key: string
  readonly name: string
  readonly description: string
  readonly icon: FormIconName
  readonly tintClass: string
  readonly questions: readonly Question[]
}

/** The blank form. */
const SCRATCH = 'scratch'

/** In the gallery's order. */
export const FORM_TEMPLATES: readonly FormTemplate[] = [
  {
    key: SCRATCH,
    name: 'Blank form',
    description: 'Start with an empty page and add your own questions.',
    icon: 'mark',
    tintClass: 'tone-gray',
    questions: [],
  },
  {
    key: 'request',
    name: 'Work request',
    description: 'Lets anyone ask your team for something, with a date.',
    icon: 'clipboard',
    tintClass: 'tone-green',
    questions: [
      { label: 'What do you need?', type: 'text', required: true },
      { label: 'Tell us more', type: 'long_text' },
      { label: 'When do you need it?', type: 'date' },
    ],
  },
  {
    key: 'bug',
    name: 'Problem report',
    description: 'Collects what went wrong, where, and how bad it is.',
    icon: 'bug',
    tintClass: 'tone-red',
    questions: [
      { label: 'What went wrong?', type: 'text', required: true },
      { label: 'What did you expect?', type: 'long_text' },
      { label: 'How urgent is it?', type: 'dropdown', options: ['Blocks my work', 'Slows me down', 'Can wait'] },
    ],
  },
  {
    key: 'feedback',
    name: 'Client feedback',
    description: 'Asks a client how a piece of work went.',
    icon: 'feedback',
    tintClass: 'tone-blue',
    questions: [
      { label: 'Which piece of work is this about?', type: 'text', required: true },
      { label: 'What went well?', type: 'long_text' },
      { label: 'What should we do better?', type: 'long_text' },
    ],
  },
  {
    key: 'idea',
    name: 'Ideas',
    description: 'Gathers ideas from everybody in one list.',
    icon: 'idea',
    tintClass: 'tone-amber',
    questions: [
      { label: 'Your idea in one sentence', type: 'text', required: true },
      { label: 'Why does it matter?', type: 'long_text' },
    ],
  },
  {
    key: 'onboarding',
    name: 'New client',
    description: 'Gets the facts you need before the first meeting.',
    icon: 'person',
    tintClass: 'tone-purple',
    questions: [
      { label: 'Company', type: 'text', required: true },
      { label: 'Who should we talk to?', type: 'text', required: true },
      { label: 'Website', type: 'url' },
      { label: 'What are you hoping for?', type: 'long_text' },
    ],
  },
  {
    key: 'order',
    name: 'Purchase request',
    description: 'Asks for what should be bought, and for how much.',
    icon: 'order',
    tintClass: 'tone-orange',
    questions: [
      { label: 'What should we buy?', type: 'text', required: true },
      { label: 'Price', type: 'money' },
      { label: 'Link', type: 'url' },
    ],
  },
]

/**
 * The type demands a glyph for every icon name but 'mark', so a new name without one fails to
 * compile.
 */
const GLYPHS: Readonly<Record<Exclude<FormIconName, 'mark'>, LucideIcon>> = {
  clipboard: ClipboardList,
  idea: Lightbulb,
  bug: Bug,
  feedback: MessageSquareText,
  person: UserPlus,
  order: ShoppingCart,
}

function getFormTemplate(key: string): FormTemplate | undefined {
  // An unknown key gives undefined, which the caller treats like the blank form.
  return FORM_TEMPLATES.find((template) => template.key === key)
}

/** What a new form begins with. An empty list of questions isn't sent. */
export function newFormOf(key: string, listId: string) {
  // The blank form is left out of the lookup on purpose of its name: it begins as 'Untitled form',
  // not as 'Blank form', which is only its label among the templates.
  const template = key === SCRATCH ? undefined : getFormTemplate(key)
  const questions = template?.questions ?? []
  // Spreading false adds nothing, so without questions the key is absent rather than an empty
  // array. For 'bug' and the list 'hall' the result has that list id, the name 'Problem report'
  // and three questions.
  return { listId, name: template?.name ?? 'Untitled form', ...(questions.length > 0 && { questions }) }
}

/**
 * Each call makes a new component type. If a caller resolved the icon anew in every render, React
 * would unmount and mount it each time, so the result should be kept while the name stays the
 * same.
 */
export function resolveFormIcon(icon: FormIconName): ComponentType {
  if (icon === 'mark') return () => <VemraMark small />
  // The return above rules out 'mark', which has no entry in the record. The variable needs its
  // capital letter, or JSX would take it for an HTML tag.
  const Glyph = GLYPHS[icon]
  return () => <Glyph aria-hidden strokeWidth={1.5} className="size-4.5" />
}
