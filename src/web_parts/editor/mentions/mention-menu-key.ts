import { PluginKey } from '@tiptap/pm/state'

/** Apart from the menu, because the date picker ends the menu also in editors that load none. */
export const MENTION_MENU_PLUGIN_KEY = new PluginKey('mentionMenu')
