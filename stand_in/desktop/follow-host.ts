// The parent's side of the host under `npm start`: the terminal stands in for the menu bar, the tray and the dialogs.
import type { ChildProcess } from 'node:child_process'
import type { MessageBoxOptions } from 'electron'
import type { ShownItem } from './api/menu'
import type { Presses } from './presses'
import type { Recorded } from './system'

export const HOST_HELP = `Outside the app's windows:
  menu, tray       print the application menu, or the tray's menu
  press <label>    choose an item of either, such as "press Open Vemra" after closing the window
  answer <number>  choose a button of the open message box
  wake             wake the computer from sleep`

/** Prints what the app shows outside its windows. Returns a runner of commands, which answers false to an unknown one. */
export function followHost(host: ChildProcess, print: (text: string) => void): (line: string) => boolean {
  const menus = new Map<string, readonly ShownItem[] | null>()

  host.on('message', ({ recorded, problem }: { recorded?: Recorded; problem?: string }) => {
    if (problem) print(problem)
    const shown = recorded?.args[0] // The host records each under its name, in the shape that is cast to below.
    if (recorded?.name.startsWith('menu.')) menus.set(recorded.name, shown as ShownItem[] | null)
    if (recorded?.name === 'dialog.showMessageBox') print(messageBoxText(shown as MessageBoxOptions))
    if (recorded?.name === 'notification.shown') print(`Notification: ${Object.values(shown as object).join(' – ')}`)
    if (recorded?.name === 'shell.openExternal') print(`Opens ${shown}`)
  })

  function press<Name extends keyof Presses>(name: Name, ...args: Parameters<Presses[Name]>) {
    host.send({ id: 0, name, args })
  }

  return (line) => {
    const [, command, argument = ''] = /^\s*(\S*)\s*(.*?)\s*$/.exec(line) ?? []
    if (command === 'menu') print(menuLines(menus.get('menu.application') ?? []).join('\n'))
    else if (command === 'tray') print(menuLines(menus.get('menu.tray') ?? []).join('\n'))
    else if (command === 'press') press('menuItem', argument.replace(/\.\.\.$/, '…'))
    else if (command === 'answer') press('answerMessageBox', Number(argument) - 1)
    else if (command === 'wake') press('power', 'resume')
    else return false
    return true
  }
}

function messageBoxText({ message, detail, buttons = [] }: MessageBoxOptions): string {
  return [message, detail, ...buttons.map((button, index) => `  answer ${index + 1}: ${button}`)].join('\n')
}

function menuLines(items: readonly ShownItem[], indent = '  '): string[] {
  return items.flatMap(({ type, label, role, visible, enabled, checked, accelerator, submenu = [] }) => {
    if (!visible) return []
    if (type === 'separator') return [`${indent}──`]
    const notes = [checked && '✓', accelerator, !enabled && '(disabled)'].filter(Boolean)
    return [indent + [label ?? `(${role})`, ...notes].join('  '), ...menuLines(submenu, `${indent}  `)]
  })
}
