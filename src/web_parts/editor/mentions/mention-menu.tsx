/*
 * Opens a menu of people, pages and dates behind a typed "@" and keeps it in step with answers
 * that arrive later. Each key passes through `shouldShow`, which starts the page search and then
 * decides from what the stores hold at that moment. While the menu is open, its view redraws on
 * each change of a source. While it is closed, a second plugin listens to the same sources and
 * makes the editor decide again. Both build their rows from `contextFor`, so they judge by the
 * same data.
 */
import { type Editor, Extension } from '@tiptap/core'
import { Plugin } from '@tiptap/pm/state'
import { Suggestion } from '@tiptap/suggestion'
import { useLayoutEffect, useReducer } from 'react'
import { writerTimeZone } from '../dates/chip-times'
import { dateParserState, loadDateParser, subscribeDateParser } from '../dates/date-parser'
import { allowTrigger } from '../suggestions/allow-trigger'
import {
  createSuggestionMenuRender,
  type MenuDrawing,
  SLASH_MENU_QUERY_CLASS,
} from '../suggestions/create-suggestion-menu-render'
import { SuggestionSectionMenu } from '../suggestions/suggestion-section-menu'
import { offerFor } from './date-offer'
import { MENTION_MENU_PLUGIN_KEY } from './mention-menu-key'
import { type MentionContext, mentionMenuShouldShow, mentionSections } from './mention-sections'
import type { MentionPagesStore } from './pages/mention-pages-store'
import type { MentionPeopleStore } from './people/mention-people-store'

const MENTION_MENU_COPY = { label: 'Mention', hint: 'Person, page or date' }
const MENTION_MENU_TEST_ID = 'mention-menu'
const MENTION_MENU_MAX_HEIGHT_PX = 440
const PICK_KEYS = ['Enter', 'Tab']

type MentionMenuOptions = { people: MentionPeopleStore | null; pages: MentionPagesStore | null; dates: boolean }
type Sources = MentionMenuOptions & { people: MentionPeopleStore }

/** Typing "@" offers people, pages and dates. It shows what its stores hold at each key, and never waits for them. */
export const MentionMenu = Extension.create<MentionMenuOptions>({
  name: 'mentionMenu',
  addOptions: () => ({ people: null, pages: null, dates: true }),

  addProseMirrorPlugins() {
    const { people } = this.options
    // Without a people store there is no menu at all, whatever the other options say. Pages and
    // dates can be left out one by one.
    if (!people) return []
    const sources = { ...this.options, people }
    return [menuPlugin(this.editor, sources), recheckPlugin(sources)]
  },
})

function menuPlugin(editor: Editor, sources: Sources) {
  return Suggestion({
    editor,
    pluginKey: MENTION_MENU_PLUGIN_KEY,
    char: '@',
    allowSpaces: true,
    allowedPrefixes: null,
    allow: allowTrigger,
    decorationClass: SLASH_MENU_QUERY_CLASS,
    decorationContent: MENTION_MENU_COPY.hint,

    shouldShow({ query }) {
      if (/^\s/.test(query)) return false
      // The search must start before the decision. A query that matches nothing yet closes the
      // menu, and without a search no answer would come to open it again.
      sources.pages?.search(query)
      return mentionMenuShouldShow(contextFor(query, sources))
    },

    render: createSuggestionMenuRender({
      pluginKey: MENTION_MENU_PLUGIN_KEY,
      redesign: true,
      boxMaxHeightPx: MENTION_MENU_MAX_HEIGHT_PX,
      // The first opening can come before any answer is there. Nothing waits for these requests:
      // their results arrive through `followSources`.
      onOpen() {
        sources.people.request()
        sources.pages?.request()
        if (sources.dates) void loadDateParser()
      },
      draw: (drawing) => <MentionMenuView {...drawing} sources={sources} />,
    }),
  })
}

/** A query that matched nothing has closed the menu. It opens again when matching rows arrive. */
function recheckPlugin(sources: Sources) {
  return new Plugin({
    view(view) {
      function recheck() {
        // By the time the microtask runs, the editor may be gone or the writer elsewhere. A
        // dispatch during a composition could break off the input.
        if (view.isDestroyed || !view.hasFocus() || view.composing) return
        // An empty transaction changes no text, but makes the suggestion plugin look at the query
        // again. An open menu doesn't need it, because its view follows the sources itself.
        if (!MENTION_MENU_PLUGIN_KEY.getState(view.state)?.active) view.dispatch(view.state.tr)
      }
      // The feeds publish from React's effects, where no menu can be rendered at once.
      return { destroy: followSources(sources, () => queueMicrotask(recheck)) }
    },
  })
}

function MentionMenuView({ sources, props, handleRef, maxHeight, close, recheck }: MenuDrawing & { sources: Sources }) {
  const { editor, range, query } = props
  const [, renderAgain] = useReducer((count: number) => count + 1, 0)
  // `sources` is made once with the plugins, so the subscription lasts as long as the view and
  // isn't renewed at each key.
  useLayoutEffect(() => followSources(sources, renderAgain), [sources])
  return (
    <SuggestionSectionMenu
      sections={mentionSections(contextFor(query, sources))}
      ariaLabel={MENTION_MENU_COPY.label}
      testId={MENTION_MENU_TEST_ID}
      handleRef={handleRef}
      owner={editor.view.dom}
      maxHeight={maxHeight}
      selectKeys={PICK_KEYS}
      listKey={query}
      onPick={(row) => row.run(editor, range)}
      onClose={close}
      onEmpty={recheck}
    />
  )
}

function contextFor(query: string, sources: Sources): MentionContext {
  const people = sources.people.getSnapshot()
  // The clock is read at each call, so a reminder drops out of the offer once its time has passed.
  const dates = sources.dates ? offerFor(query, people, Date.now(), writerTimeZone(), dateParserState()) : null
  return { query, people, pages: sources.pages?.getSnapshot() ?? null, dates }
}

function followSources({ people, pages }: Sources, listener: () => void): () => void {
  const stops = [people.subscribe(listener), pages?.subscribe(listener), subscribeDateParser(listener)]
  return () => {
    for (const stop of stops) stop?.()
  }
}
