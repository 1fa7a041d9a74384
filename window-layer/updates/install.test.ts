import { execFileSync, spawn } from 'node:child_process'
import { hash } from 'node:crypto'
import { once } from 'node:events'
import { createWriteStream, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { pagesPublicKey } from '../../main/built/pages-key'
import { signedUpdateText, UPDATE_SIGNATURE_TAG } from '../../main/updates/update-signature'
import { readWholeFile } from '../../main/whole-file'
import { filledIn } from '../../tools/packaging/filled-in'
import { otherSystem } from '../../tools/packaging/testing/other-system'
import { PROJECT_FOLDER } from '../../tools/project'
import { newKeys } from '../../tools/releasing/keys'
import { installDeb, replaceFile, type VerifiedDeb } from './install'

const sha512Of = (content: string | Buffer) => hash('sha512', content, 'base64')

test('an updater that is killed half-way leaves the old program whole, and the next one finishes', async () => {
  const folder = temporaryFolder()
  const [program, download, pipe] = ['program', 'download', 'pipe'].map((name) => join(folder, name)) as [
    string,
    string,
    string,
  ]
  writeFileSync(program, 'old')
  writeFileSync(download, 'new')
  // It gives the first part, and then says nothing more.
  execFileSync('mkfifo', [pipe])
  const updater = spawn('tools/run', ['window-layer/updates/testing/replace-file.ts', program, pipe, sha512Of('new')], {
    cwd: PROJECT_FOLDER,
    stdio: 'inherit',
  })
  const firstPart = createWriteStream(pipe)
  onTestFinished(() => void firstPart.destroy())
  firstPart.write('ne')
  const draft = `${program}.writing`
  await expect.poll(() => readWholeFile(draft)).toBe('ne')
  updater.kill('SIGKILL')
  await once(updater, 'exit')
  expect(readFileSync(program, 'utf8')).toBe('old')

  replaceFile(program, { file: download, sha512: sha512Of('new') })
  expect([readFileSync(program, 'utf8'), readdirSync(folder).sort()]).toEqual(['new', ['download', 'pipe', 'program']])
})

test('a .deb comes with the packages that it needs, also with new ones, or not at all', async () => {
  const keys = newKeys()
  const { at, env, emptyDeb, offer, updateLists, installed } = otherSystem()
  offer('needed')
  updateLists()
  const script = readFileSync(join(PROJECT_FOLDER, 'tools/packaging/debian/install-update.sh'), 'utf8')
  const values = {
    NAME: 'my-orvek',
    SIGNATURE_TAG: UPDATE_SIGNATURE_TAG,
    UPDATE_KEY: pagesPublicKey(keys.pageKey).export({ format: 'pem', type: 'spki' }).toString().trim(),
  }
  writeFileSync(at('install-update'), filledIn(script, values), { mode: 0o755 })
  const deb = (version: string, depends = '') => {
    const { file } = emptyDeb('my-orvek', version, depends)
    const sha512 = sha512Of(readFileSync(file))
    return { file, sha512, signature: keys.sign(signedUpdateText(version, sha512)) }
  }
  const install = (update: VerifiedDeb) => installDeb(update, at('install-update'), env)

  expect(await install(deb('1.0.0'))).toMatchObject({ kind: 'installed' })
  await expect(install(deb('2.0.0', 'Depends: nowhere\n'))).rejects.toThrow('held broken packages')
  expect(installed('my-orvek')).toBe('1.0.0')
  expect(await install(deb('2.0.0', 'Depends: needed\n'))).toMatchObject({ kind: 'installed' })

  // The system's lists are older than this package.
  offer('new-one')
  expect(await install(deb('3.0.0', 'Depends: new-one\n'))).toMatchObject({ kind: 'installed' })
  expect(['my-orvek', 'needed', 'new-one'].map(installed)).toEqual(['3.0.0', '1.0', '1.0'])
})

test.each([
  ['exit 126', null],
  ['echo "Error executing command as another user: Not authorized" >&2; exit 127', 'The password was not accepted.'],
  [
    'echo "Error executing command as another user: No authentication agent found." >&2; exit 127',
    'This desktop has no program that asks for an administrator’s password (a “polkit agent”).',
  ],
  [null, 'The system’s package “pkexec” is missing.'],
])('what keeps an administrator from allowing it is named: %s', async (pkexec, why) => {
  const folder = temporaryFolder()
  if (pkexec !== null) writeFileSync(join(folder, 'pkexec'), `#!/bin/sh\n${pkexec}\n`, { mode: 0o755 })
  const file = join(folder, 'update.deb')
  writeFileSync(file, 'a package')
  const update = { file, sha512: sha512Of('a package'), signature: '' }
  expect(await installDeb(update, '/install-update', { PATH: folder })).toEqual({ kind: 'not-allowed', why })
})
