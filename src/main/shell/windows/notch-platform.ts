import { app } from 'electron'

/** The platform as the notch rules see it. In an app that isn't packaged, a switch makes any computer a Mac to them. */
export function notchPlatform(): string {
  return !app.isPackaged && process.env.VEMRA_NOTCH_AS_MAC === '1' ? 'darwin' : process.platform
}
