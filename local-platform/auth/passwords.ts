/*
 * Hashes passwords with scrypt and a random salt for each, stores both as `salt:hash` in hex, and
 * checks a password by deriving the hash again with the stored salt.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const derive = (password: string, salt: string) => promisify<string, string, number, Buffer>(scrypt)(password, salt, 32)

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16).toString('hex')
  return `${salt}:${(await derive(password, salt)).toString('hex')}`
}

export async function passwordMatches(password: string, hash: string): Promise<boolean> {
  const [salt = '', expected = ''] = hash.split(':')
  // `timingSafeEqual` throws on unequal lengths, so the stored hash has to be 32 bytes long.
  return timingSafeEqual(await derive(password, salt), Buffer.from(expected, 'hex'))
}
