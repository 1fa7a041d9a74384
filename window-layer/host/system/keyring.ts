import Gio from 'gi://Gio?version=2.0'
import GLib from 'gi://GLib?version=2.0'
import { type KeyringAnswer, messageOf } from '../../wire'
import { finished } from '../gjs'

const KEY_BYTES = 32

function randomKey(): string {
  const source = Gio.File.new_for_path('/dev/urandom').read(null)
  const key = source.read_bytes(KEY_BYTES, null).toArray()
  source.close(null)
  return GLib.base64_encode(key)
}

async function findOrMakeKey(application: string): Promise<KeyringAnswer> {
  // Loaded here, since a start that seals nothing should not pay for it.
  const { default: Secret } = await import('gi://Secret?version=1')
  const attributes = { application }
  // A search that names the schema finds nothing in a keyring that was locked since the login. The key would then
  // be taken for missing, and a new one stored over it.
  const schema = Secret.Schema.new('orvek.SealingKey', Secret.SchemaFlags.DONT_MATCH_NAME, {
    application: Secret.SchemaAttributeType.STRING,
  })
  // It waits for a keyring that is starting, and for the person to unlock a locked one.
  const lookUp = () =>
    finished((done) => Secret.password_lookup(schema, attributes, null, done), Secret.password_lookup_finish)

  const key = await lookUp()
  if (key !== null) return { key }
  // A key that the person left locked is not found either. A new one in its place would lose all that it sealed.
  const locked = await finished(
    (done) => Secret.password_search(schema, attributes, Secret.SearchFlags.ALL, null, done),
    Secret.password_search_finish,
  )
  if (locked.length > 0) return 'locked'
  const label = `${application} sealing key`
  try {
    await finished(
      (done) => Secret.password_store(schema, attributes, Secret.COLLECTION_DEFAULT, label, randomKey(), null, done),
      Secret.password_store_finish,
    )
  } catch (error) {
    if (error instanceof GLib.Error && error.matches(Secret.error_get_quark(), Secret.Error.IS_LOCKED)) return 'locked'
    throw error
  }
  // Read back: another copy may have stored one at the same moment.
  const stored = await lookUp()
  return stored === null ? 'none' : { key: stored }
}

/** The application's key in the Secret Service. */
export const sealingKey = (application: string) =>
  findOrMakeKey(application).catch((error: unknown): KeyringAnswer => {
    printerr(`window process: no keyring: ${messageOf(error)}`)
    return 'none'
  })
