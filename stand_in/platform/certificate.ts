/*
 * Builds an X.509 certificate by hand as nested DER values and signs it with a fresh key pair on
 * each call. Small helpers encode from the inside out, since each value is preceded by the length
 * of its finished content. The result holds the certificate and private key as PEM text, plus a
 * hash of the public key.
 */
import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto'
import { DAY_MS } from '../../src/bridge/time/time-units'

const LIFE_DAYS = 90
const TAG = { integer: 0x02, bits: 0x03, bytes: 0x04, oid: 0x06, text: 0x0c, time: 0x17, sequence: 0x30, set: 0x31 }
/**
 * Has to stand below TAG: the helper functions are hoisted, but they read TAG as soon as this line
 * runs.
 */
const ECDSA_WITH_SHA256 = sequence(oid('2a8648ce3d040302'))

/** A self-signed certificate for the loopback address, by Node's own crypto: no program and no package is needed. */
export function createLoopbackCertificate(now: number) {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'prime256v1' })
  const publicKeyDer = publicKey.export({ type: 'spki', format: 'der' })
  const owner = sequence(der(TAG.set, sequence(oid('550403'), der(TAG.text, Buffer.from('Vemra local platform')))))
  const body = sequence(
    der(0xa0, der(TAG.integer, Buffer.from([2]))), // Version 3.
    der(TAG.integer, serialNumber()),
    ECDSA_WITH_SHA256,
    owner, // Issuer.
    sequence(time(now - DAY_MS), time(now + LIFE_DAYS * DAY_MS)),
    owner, // Subject.
    publicKeyDer,
    der(0xa3, extensions()),
  )
  // The signature covers exactly the bytes of body, which go into the certificate unchanged. The
  // leading 0 says that no bits of the last byte are unused.
  const signature = der(TAG.bits, Buffer.from([0]), sign('sha256', body, privateKey))
  return {
    cert: pem(sequence(body, ECDSA_WITH_SHA256, signature)),
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    /** Lets Chromium trust this one key without ignoring all certificate errors. */
    publicKeyHash: createHash('sha256').update(publicKeyDer).digest('base64'),
  }
}

function extensions() {
  const names = sequence(der(0x82, Buffer.from('localhost')), der(0x87, Buffer.from([127, 0, 0, 1])))
  const yes = Buffer.from([0xff])
  return sequence(
    sequence(oid('551d11'), der(TAG.bytes, names)),
    sequence(oid('551d13'), der(0x01, yes), der(TAG.bytes, sequence(der(0x01, yes)))), // It is its own authority.
  )
}

function serialNumber() {
  const serial = randomBytes(16)
  // A first byte of 0x80 becomes 0x40, and 0xff becomes 0x7f.
  serial[0] = (serial.readUInt8(0) & 0x7f) | 0x40 // Positive, and without a leading zero.
  return serial
}

function der(tag: number, ...parts: Buffer[]) {
  const body = Buffer.concat(parts)
  const { length } = body
  // Lengths below 128 take one byte, longer ones a prefix that tells how many bytes follow: 100
  // gives 64, 200 gives 81 c8 and 300 gives 82 01 2c in hex. Two length bytes reach up to 65,535.
  const size = length < 128 ? [length] : length < 256 ? [0x81, length] : [0x82, length >> 8, length & 255]
  return Buffer.concat([Buffer.from([tag, ...size]), body])
}

function sequence(...parts: Buffer[]) {
  return der(TAG.sequence, ...parts)
}

function oid(hex: string) {
  return der(TAG.oid, Buffer.from(hex, 'hex'))
}

function time(at: number) {
  // Cuts the ISO text down to twelve digits, from a two-digit year to the seconds, in UTC.
  return der(TAG.time, Buffer.from(`${new Date(at).toISOString().replace(/[-:T]/g, '').slice(2, 14)}Z`))
}

function pem(certificate: Buffer) {
  const lines = certificate.toString('base64').replace(/.{64}/g, '$&\n')
  return `-----BEGIN CERTIFICATE-----\n${lines}\n-----END CERTIFICATE-----\n`
}
