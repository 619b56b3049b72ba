/*
 * Paints a scene onto the tray and arranges the next repaint. Each paint derives the title, the
 * tooltip and a key for the menu, compares them with those last painted and hands on the
 * differences. It then replaces the pending timer with one that calls `repaint`, from which the
 * caller is to paint again with a fresh time.
 */
import type { MenuItemConstructorOptions, Tray } from 'electron'
import type { UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import { trayMeetingPart, trayMeetingText, trayTickDelay } from './tray-meetings'
import { type TrayActions, trayMenu } from './tray-menu'
import type { TrayStatus, TrayUpdate } from './tray-status'

export type TrayTarget = Pick<Tray, 'setTitle' | 'setToolTip'> & {
  readonly setContextMenu: (template: MenuItemConstructorOptions[]) => void
}

type Scene = {
  readonly status: TrayStatus
  readonly update: TrayUpdate
  readonly meetings: readonly UpcomingMeeting[]
  readonly now: number
  readonly locale: string
  readonly isMac: boolean
  readonly actions: TrayActions
}

/** Touches only what has changed, because replacing a menu can close it under the person's pointer. */
export function createTrayPainter(
  target: TrayTarget,
  repaint: () => void,
  log: Log,
  schedule: StartTimer = startTimer,
) {
  // The first paint sets the tooltip and the menu, as neither value is ever empty, but an empty
  // title isn't sent.
  const painted = { title: '', toolTip: '', menuKey: '' }
  let cancelRepaint = () => {}

  function paintChanges({ status, update, meetings, now, locale, isMac, actions }: Scene) {
    const text = trayMeetingText(meetings, now)
    const part = trayMeetingPart(meetings, now, locale)
    const toolTip = trayToolTip(status.label, isMac ? '' : text)
    // The key covers what the menu shows, not `actions`: new handlers alone don't replace the
    // menu, so the old ones stay in use.
    const menuKey = JSON.stringify([status, update, part])

    // Digits of one width, so that the text doesn't shift as the minutes count down.
    if (isMac && text !== painted.title) target.setTitle(text, { fontType: 'monospacedDigit' })
    // Each value is remembered only after its call went through. If the call throws, the old value
    // stays and the next paint tries again.
    painted.title = text
    if (toolTip !== painted.toolTip) target.setToolTip(toolTip)
    painted.toolTip = toolTip
    if (menuKey !== painted.menuKey) target.setContextMenu(trayMenu(status, actions, update, part))
    painted.menuKey = menuKey
  }

  return {
    paint(scene: Scene) {
      try {
        paintChanges(scene)
      } catch (error) {
        log.error('tray.paint_failed', { error: errorMessage(error) })
      }
      // This stands outside the `try`, so a failed paint still gets its next turn. Cancelling
      // first leaves at most one timer pending, however often `paint` is called.
      cancelRepaint()
      const delayMs = trayTickDelay(scene.meetings, scene.now)
      if (delayMs !== null) cancelRepaint = schedule(delayMs, repaint)
    },
    stop: () => cancelRepaint(),
  }
}

function trayToolTip(statusLabel: string, meetingText: string): string {
  // An empty meeting text is filtered out, so the tooltip doesn't end in a blank line.
  return [`Vemra: ${statusLabel}`, meetingText].filter(Boolean).join('\n')
}
