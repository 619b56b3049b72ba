import type { Locator, Page } from 'playwright-core'
import type { Platform } from '../../../../stand_in/platform/start-platform'
import { button } from '../../../../tests/journeys/controls'
import type { RunningApp } from '../../../../tests/journeys/launch-app'
import { seededRandom } from '../../../../tests/seeded-random'

/** What would leave the app, end its work, or empty the platform of what the next half hour needs. */
const LEFT_ALONE =
  /sign out|on the web|browser|in vemra$|quit|sidebar|delete|archive|remove|restore|import|record|notetaker|join|download|attach|upload|folder|leave|switch|restart|workspace|language|zoom|theme/i

/** One thing that a person does. It may fail, as a click on something that has just gone does. */
export type Act = (user: User) => Promise<unknown>
export type User = ReturnType<typeof createUser>

/** Somebody in a hurry, whose choices all come from the seed. */
export function createUser({ page, app, platform }: { page: Page; app: RunningApp; platform: Platform }, seed: number) {
  const random = seededRandom(seed)
  const below = (limit: number) => Math.floor(random() * limit)
  const pick = <Choice>(choices: readonly Choice[]): Choice => {
    const choice = choices[below(choices.length)]
    if (choice === undefined) throw new Error('There is nothing to pick from')
    return choice
  }
  let made = 0

  async function goTo(area: string) {
    const backFromSettings = page.getByRole('button', { name: /^Back to / }).first()
    if (await page.getByRole('navigation', { name: 'Settings' }).isVisible()) await backFromSettings.click()
    await page.getByRole('navigation', { name: 'Main' }).getByRole('button', { name: area }).first().click()
  }

  /** Clicks one of these, once there are any. */
  async function clickAny(choices: Locator) {
    await choices.first().waitFor()
    await choices.nth(below(await choices.count())).click()
  }

  /** Clicks this many controls of the area, whatever they do, and types into what takes text. */
  async function clickAround(clicks: number) {
    for (let click = 0; click < clicks; click += 1) {
      const spots = await page.evaluate(findControls, LEFT_ALONE.source)
      if (spots.length === 0) return
      const { x, y } = pick(spots)
      await page.mouse.click(x, y)
      await page.waitForTimeout(60 + below(240))
      if (below(3) === 0 && (await page.evaluate(takesText))) await page.keyboard.type(newWords())
    }
  }

  /** Closes what is open over the area, and leaves unsaved work behind. It may all go by itself meanwhile. */
  async function backOut() {
    const open = page.getByRole('dialog').or(page.getByRole('alertdialog')).or(page.getByRole('menu'))
    const leave = open.getByRole('button', { name: /^(Discard|Leave|Close|Don’t save|Cancel)/ }).first()
    const floatingChat = page.getByRole('button', { name: 'Minimise', exact: true }).first() // Four would cover the area.
    for (let tries = 0; tries < 10; tries += 1) {
      const isOpen = (await open.count()) > 0
      if (!isOpen && !(await floatingChat.isVisible())) return
      if (!isOpen) await floatingChat.click({ timeout: 2_000 }).catch(() => {})
      else if (tries > 1 && (await leave.isVisible())) await leave.click({ timeout: 2_000 }).catch(() => {})
      else await page.keyboard.press('Escape')
      await page.waitForTimeout(80)
    }
  }

  function newWords() {
    made += 1
    return `${pick(['Panels', 'Echo', 'Seats', 'Doors', 'Lamps', 'Curtains'])} ${pick(['north', 'east', 'up', 'out'])} ${made}`
  }

  return {
    page,
    app,
    platform,
    below,
    pick,
    newWords,
    goTo,
    clickAny,
    clickAround,
    press: (name: string | RegExp, within: Page | Locator = page) => button(within, name).first().click(),

    backOut,
    /** The same place before each measurement, with the last reads done. */
    async rest() {
      await backOut()
      await goTo('Calls').catch(backOut)
      await page.waitForTimeout(3_000)
    },
  }
}

/** The middles of the controls in the area that are on screen and can be clicked. */
function findControls(leftAlone: string) {
  const isLeftAlone = new RegExp(leftAlone, 'i')
  const dialogs = [...document.querySelectorAll('[role=dialog], [role=menu], [role=listbox]')]
  const scopes = dialogs.length > 0 ? dialogs : [...document.querySelectorAll('main, aside')]
  return scopes.flatMap((scope) =>
    [
      ...scope.querySelectorAll<HTMLElement>(
        'button:not(:disabled), input, textarea, summary, [role=option], [role^=menuitem], [role=tab], [role=treeitem]',
      ),
    ].flatMap((control) => {
      if (isLeftAlone.test(`${control.ariaLabel ?? ''} ${control.textContent}`.trim())) return []
      const { left, top, width, height } = control.getBoundingClientRect()
      const [x, y] = [left + width / 2, top + height / 2]
      const isOnTop = control.contains(document.elementFromPoint(x, y))
      return isOnTop ? [{ x, y }] : []
    }),
  )
}

function takesText() {
  return document.activeElement?.matches('input:not([type=checkbox], [type=radio]), textarea, [contenteditable=true]')
}
