export type ComputerSystem = 'mac' | 'windows' | 'other'

/** Takes Node's name for the platform. */
export function computerSystem(platform: string): ComputerSystem {
  if (platform === 'darwin') return 'mac'
  return platform === 'win32' ? 'windows' : 'other'
}
