import { existsSync, mkdirSync } from 'node:fs'
import { basename, dirname, join, parse, resolve } from 'node:path'
import type { Dialog, MessageBoxOptions, OpenDialogOptions, SaveDialogOptions } from 'electron'
import type { Session } from '../devtools'
import { record, system } from '../system'
import { app } from './app'
import { dialogSession } from './browser-window'

const scriptedAnswers: object[] = []

/** A journey says what the next dialog returns. */
export const answerNextDialog = (answer: object) => void scriptedAnswers.push(answer)

export const dialog = {
  showOpenDialog: createDialog('showOpenDialog', { canceled: true, filePaths: [] as string[] }, askForFiles),
  showSaveDialog: createDialog('showSaveDialog', { canceled: true, filePath: '' }, askForSavePath),
  showMessageBox,
  showErrorBox: (title, content) => record('dialog.showErrorBox', { title, content }),
} satisfies Partial<Dialog>

/** The answers that the open message boxes wait for, oldest first. */
const openBoxes: { readonly buttons: number; readonly answer: (response: number) => void }[] = []

/** A scripted answer wins. Without one, a headed host waits for `answerMessageBox`, and a headless one cancels. */
async function showMessageBox(...args: readonly unknown[]) {
  const options = args.at(-1) as MessageBoxOptions // The parent window, if there is one, comes first.
  record('dialog.showMessageBox', options)
  const cancelled = { response: options.cancelId ?? 0, checkboxChecked: false }
  const scripted = scriptedAnswers.shift()
  if (scripted || !system.headed) return { ...cancelled, ...scripted }
  const response = await new Promise<number>((answer) =>
    openBoxes.push({ buttons: options.buttons?.length ?? 1, answer }),
  )
  return { ...cancelled, response }
}

export function answerMessageBox(response: number) {
  const [box] = openBoxes
  if (!box) throw new Error('No message box is open')
  if (!(Number.isInteger(response) && response >= 0 && response < box.buttons)) throw new Error('It has no such button')
  openBoxes.shift()
  box.answer(response)
}

/** A scripted answer wins. Without one, a headed host asks the person, and a headless one cancels. */
function createDialog<Result, Options>(
  name: string,
  cancelled: Result,
  ask: (page: Session, options: Options) => Promise<Result | null>,
) {
  return async (...args: readonly unknown[]): Promise<Result> => {
    const options = args.at(-1) as Options // The parent window, if there is one, comes first.
    record(`dialog.${name}`, options)
    const scripted = scriptedAnswers.shift()
    if (scripted || !system.headed) return { ...cancelled, ...scripted }
    const page = await dialogSession(args[0])
    // Closing or reloading the window rejects, and counts as cancelling.
    return (page && (await ask(page, options).catch(() => null))) ?? cancelled
  }
}

/** Chromium's own file chooser, through a file input. The page can't see a file's path, but DevTools can. */
async function askForFiles(page: Session, { filters = [], properties = [] }: OpenDialogOptions) {
  const extensions = filters.flatMap((filter) => filter.extensions)
  const isFolder = properties.includes('openDirectory') && !properties.includes('openFile')
  const attributes = {
    type: 'file',
    multiple: properties.includes('multiSelections'),
    webkitdirectory: isFolder,
    accept: extensions.includes('*') ? '' : extensions.map((extension) => `.${extension}`).join(','),
  }
  const { objectId } = await evaluate(
    page,
    `new Promise((resolve) => {
      const input = Object.assign(document.createElement('input'), ${JSON.stringify(attributes)})
      input.onchange = input.oncancel = () => resolve([...input.files].slice(0, ${isFolder ? 1 : Infinity}))
      input.click()
    })`,
  )
  if (!objectId) return null
  const { result: entries } = await page.send('Runtime.getProperties', { objectId, ownProperties: true })
  const files = entries.flatMap(({ value }) => (value?.className === 'File' && value.objectId) || [])
  const filePaths = await Promise.all(files.map((file) => (isFolder ? folderOf(page, file) : pathOf(page, file))))
  return filePaths.length > 0 ? { canceled: false, filePaths } : null
}

async function pathOf(page: Session, objectId: string) {
  return (await page.send('DOM.getFileInfo', { objectId })).path
}

/** A chosen folder arrives as the files in it, each with a path that starts with the folder's name. */
async function folderOf(page: Session, objectId: string) {
  const functionDeclaration = 'function () { return this.webkitRelativePath.split("/").length - 1 }'
  const { result: depth } = await page.send('Runtime.callFunctionOn', { objectId, functionDeclaration })
  return resolve(await pathOf(page, objectId), '../'.repeat(depth.value))
}

/** Chromium's save dialog tells nobody the path, so a prompt offers one in the downloads folder. */
async function askForSavePath(page: Session, { defaultPath = 'Untitled' }: SaveDialogOptions) {
  const downloads = app.getPath('downloads')
  const offered = unusedPath(join(downloads, basename(defaultPath)))
  const { value: typed } = await evaluate(page, `prompt('Save as', ${JSON.stringify(offered)})`)
  if (!typed) return null
  const filePath = resolve(downloads, typed)
  if (existsSync(filePath)) {
    const { value: isConfirmed } = await evaluate(page, `confirm(${JSON.stringify(`Replace ${filePath}?`)})`)
    if (!isConfirmed) return null
  }
  mkdirSync(dirname(filePath), { recursive: true })
  return { canceled: false, filePath }
}

function unusedPath(wanted: string) {
  const { dir, name, ext } = parse(wanted)
  let path = wanted
  for (let copy = 1; existsSync(path); copy += 1) path = join(dir, `${name} (${copy})${ext}`)
  return path
}

async function evaluate(page: Session, expression: string) {
  return (await page.send('Runtime.evaluate', { expression, awaitPromise: true, userGesture: true })).result
}
