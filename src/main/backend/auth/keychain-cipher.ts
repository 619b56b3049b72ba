import { safeStorage } from 'electron'
import type { Cipher } from './create-session-store'

/** Null where the system has no keychain: what it would write then could be read by anybody. */
export async function keychainCipher(): Promise<Cipher | null> {
  const isPlainText = process.platform === 'linux' && safeStorage.getSelectedStorageBackend() === 'basic_text'
  if (isPlainText || !(await safeStorage.isAsyncEncryptionAvailable())) return null
  return {
    encrypt: (text) => safeStorage.encryptStringAsync(text),
    decrypt: async (bytes) => (await safeStorage.decryptStringAsync(bytes)).result,
  }
}
