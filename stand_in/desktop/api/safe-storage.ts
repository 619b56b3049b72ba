/*
 * Encrypts text with AES-256-GCM under a key that lives in a file in the home folder. The first
 * use creates the key, and later runs read it again. Encrypting and decrypting share one byte
 * layout and reject while the keychain is set as unavailable.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname } from 'node:path'
import type { SafeStorage } from 'electron'
import { inHome } from '../system'

const KEY_FILE = inHome(homedir(), '.vemra-desktop-host', 'keychain')
const IV_BYTES = 12
const TAG_BYTES = 16

let available = true

/** Lets a test simulate a missing keychain. */
export function setKeychainAvailable(next: boolean) {
  available = next
}

function keyFromKeychain(): Buffer {
  if (!available) throw new Error('The keychain is not available')
  try {
    return readFileSync(KEY_FILE)
  } catch {
    mkdirSync(dirname(KEY_FILE), { recursive: true, mode: 0o700 })
    // `wx` fails if the file exists. A read that failed for another reason therefore can't replace
    // the key, which would make earlier texts unreadable.
    writeFileSync(KEY_FILE, randomBytes(32), { mode: 0o600, flag: 'wx' })
    return readFileSync(KEY_FILE)
  }
}

export const safeStorage = {
  isAsyncEncryptionAvailable: async () => available,
  getSelectedStorageBackend: () => (available ? 'gnome_libsecret' : 'basic_text'),
  async encryptStringAsync(text) {
    const iv = randomBytes(IV_BYTES)
    const cipher = createCipheriv('aes-256-gcm', keyFromKeychain(), iv)
    const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
    // The layout is IV, tag, ciphertext: five bytes of text give 12 + 16 + 5 = 33.
    return Buffer.concat([iv, cipher.getAuthTag(), sealed])
  },
  async decryptStringAsync(encrypted) {
    const decipher = createDecipheriv('aes-256-gcm', keyFromKeychain(), encrypted.subarray(0, IV_BYTES))
    // Must come before `final()`, which throws if the data or key doesn't match the tag.
    decipher.setAuthTag(encrypted.subarray(IV_BYTES, IV_BYTES + TAG_BYTES))
    const text = Buffer.concat([decipher.update(encrypted.subarray(IV_BYTES + TAG_BYTES)), decipher.final()])
    return { shouldReEncrypt: false, result: text.toString('utf8') }
  },
} satisfies Partial<SafeStorage>
