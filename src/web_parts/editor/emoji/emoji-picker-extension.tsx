/*
 * Connects the picker's plugin state to a React panel that floats over the editor. While the state
 * holds a position, a decoration puts an empty mark there, and the plugin view renders the picker
 * against that mark. Picking or cancelling only dispatches a transaction: the closed state then
 * comes back through `update`, which removes the panel.
 */
import { Extension } from '@tiptap/core'
import { Plugin, type PluginView } from '@tiptap/pm/state'
import { Decoration, DecorationSet, type EditorView } from '@tiptap/pm/view'
import { createEmojiPickerPanel, EmojiPicker } from '../../kit/emoji/emoji-picker'
import { EMOJI_PICKER_ANCHOR_ATTRIBUTE } from '../../kit/emoji/emoji-positions'
import { recordRecentEmoji } from '../../kit/emoji/recent-emoji'
import { createFloatingRoot, type FloatingRoot } from '../suggestions/create-floating-root'
import {
  CLOSED_EMOJI_PICKER,
  closeEmojiPickerTr,
  EMOJI_PICKER_KEY,
  insertPickedEmojiTr,
  nextEmojiPickerState,
} from './emoji-picker-state'

/** Shows the emoji picker where the slash menu's "Emoji" was picked. */
export const EmojiPickerExtension = Extension.create({
  name: 'emojiPicker',

  addProseMirrorPlugins() {
    return [
      new Plugin({
        key: EMOJI_PICKER_KEY,
        state: {
          init: () => CLOSED_EMOJI_PICKER,
          apply: (tr, held) => nextEmojiPickerState(tr, held, this.editor.isEditable),
        },
        props: {
          decorations(state) {
            const { pos } = EMOJI_PICKER_KEY.getState(state) ?? CLOSED_EMOJI_PICKER
            if (pos === null) return null
            // The fixed key lets ProseMirror keep the mark's element between redraws. Side -1 sets
            // it before what follows at that position.
            const anchor = Decoration.widget(pos, anchorMark, { side: -1, key: 'emoji-picker-anchor' })
            return DecorationSet.create(state.doc, [anchor])
          },
        },
        view: createEmojiPickerPortal,
      }),
    ]
  },
})

function createEmojiPickerPortal(view: EditorView): PluginView {
  // Kept outside the React root, so that the panel outlives a closing and serves the next opening.
  let panel = createEmojiPickerPanel()
  let floating: FloatingRoot | null = null
  let shownOpening = 0
  // Looked up at each use, because the editor may draw the mark anew.
  const anchorRef = {
    get current() {
      return anchorFor(view)
    },
  }

  // Leaves the focus where it is, as a dismissal should. `cancel` adds the return to the text.
  const close = () => view.dispatch(closeEmojiPickerTr(view.state.tr))

  function pick(char: string) {
    const tr = insertPickedEmojiTr(view.state, char)
    // The place may have gone since the opening. Then nothing is inserted or recorded, but the
    // picker still closes.
    if (!tr) return cancel()
    view.dispatch(tr)
    recordRecentEmoji(char)
    view.focus()
  }

  function cancel() {
    close()
    view.focus()
  }

  function hide() {
    floating?.remove()
    floating = null
  }

  function update() {
    const { pos, opened } = EMOJI_PICKER_KEY.getState(view.state) ?? CLOSED_EMOJI_PICKER
    if (pos === null) return hide()
    // Runs after each change of the editor's state, so an opening already shown is left alone. A
    // second opening while the first is shown has a higher count, and its new key gives a fresh
    // picker in the same root.
    if (floating && opened === shownOpening) return
    shownOpening = opened
    floating ??= createFloatingRoot(view.dom)
    floating.root.render(
      <EmojiPicker
        key={opened}
        anchorRef={anchorRef}
        panel={panel}
        onPanelReplaced={(fresh) => {
          panel = fresh
        }}
        onPick={pick}
        onCancel={cancel}
        onDismiss={close}
      />,
    )
  }

  // An editor that is destroyed with the picker open takes the floating root with it.
  return { update, destroy: hide }
}

function anchorMark(): HTMLElement {
  const mark = document.createElement('span')
  mark.setAttribute(EMOJI_PICKER_ANCHOR_ATTRIBUTE, '')
  return mark
}

/**
 * Falls back to the whole editor while no mark is drawn, so the picker always has an element to
 * stand by.
 */
const anchorFor = ({ dom }: EditorView) => dom.querySelector<HTMLElement>(`[${EMOJI_PICKER_ANCHOR_ATTRIBUTE}]`) ?? dom
