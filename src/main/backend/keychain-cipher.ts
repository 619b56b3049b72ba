import { safeStorage } from 'electron'
import type { Cipher } from './create-session-store'

/** Null where the system has no keychain: what it would write then could be read by anybody. */
export function keychainCipher(): Cipher | null {
  const isPlainText = process.platform === 'linux' && safeStorage.getSelectedStorageBackend() === 'basic_text'
  if (isPlainText || !safeStorage.isEncryptionAvailable()) return null
  return {
    encrypt: (text) => safeStorage.encryptString(text),
    decrypt: (bytes) => safeStorage.decryptString(bytes),
  }
}
