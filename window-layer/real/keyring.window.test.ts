// A keyring that is locked when the application starts. Its prompt is another program's window.
import { killProcess, until } from '@quendal/testing/desktop'
import { spawnDependent } from '@quendal/testing/spawn-dependent'
import { expect, test } from 'vitest'
import { realSide } from '../testing/real-side'

const { start, desktop } = realSide()

const SERVICE = ['--session', '--dest', 'org.freedesktop.secrets', '--object-path', '/org/freedesktop/secrets']
/** With it the test desktop's keyring was made. */
const PASSWORD = 'test'

/** Runs a program that ends with the test's desktop. */
const run = (program: string, ...args: string[]) =>
  spawnDependent(program, args, { env: desktop().env, stdio: 'ignore' })

/** As after a login without a password: the service runs, and has read none of its secrets. */
async function restartKeyringLocked(): Promise<void> {
  const daemons = () =>
    desktop()
      .inhabitants()
      .filter(({ command }) => command.includes('gnome-keyring-daemon'))
  for (const { id } of daemons()) killProcess(id)
  await until('the end of the keyring', async () => daemons().length === 0 || undefined)
  run('gnome-keyring-daemon', '--foreground', '--components=secrets')
  const found = () => desktop().run('gdbus', 'introspect', ...SERVICE)
  await until('the keyring', async () => /collection/.exec(await found().catch(() => '')) ?? undefined)
}

async function atPrompt(act: () => Promise<void>): Promise<void> {
  const prompts = async () => (await desktop().windows()).filter(({ windowClass }) => /gcr-prompter/.test(windowClass))
  await desktop().activate(await until('the prompt', async () => (await prompts())[0]))
  await act()
  await until('the end of the prompt', async () => (await prompts()).length === 0 || undefined)
}

async function unlock(): Promise<void> {
  await desktop().type(PASSWORD)
  await desktop().press('Return')
}

const pressEscape = () => desktop().press('Escape')

test('a locked keyring: what was sealed outlives a run that left it locked, and opens once it is unlocked', async () => {
  run('/usr/libexec/gcr-prompter')
  async function declined() {
    await restartKeyringLocked()
    const { cipher } = (await start()).layer
    const canSeal = cipher.canSeal()
    await atPrompt(pressEscape)
    return { canSeal: await canSeal, isLocked: cipher.isLocked() }
  }
  expect(await declined()).toEqual({ canSeal: false, isLocked: true })
  const sealing = (await start()).layer.cipher.seal('a secret')
  await atPrompt(unlock)
  const sealed = await sealing

  expect(await declined()).toEqual({ canSeal: false, isLocked: true })
  const opening = (await start()).layer.cipher.open(sealed)
  await atPrompt(unlock)
  expect(await opening).toEqual({ text: 'a secret', sealAgain: false })
})
