import { execFileSync, spawn } from 'node:child_process'
import { hash } from 'node:crypto'
import { once } from 'node:events'
import { createWriteStream, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { readWholeFile } from '../../main/whole-file'
import { filledIn } from '../../tools/packaging/filled-in'
import { PROJECT_FOLDER } from '../../tools/project'
import { installDeb, replaceFile } from './install'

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
  await expect.poll(() => readWholeFile(draft), { timeout: 20_000 }).toBe('ne')
  updater.kill('SIGKILL')
  await once(updater, 'exit')
  expect(readFileSync(program, 'utf8')).toBe('old')

  replaceFile(program, { file: download, sha512: sha512Of('new') })
  expect([readFileSync(program, 'utf8'), readdirSync(folder).sort()]).toEqual(['new', ['download', 'pipe', 'program']])
})

/** A system of its own for the real package manager, with one package on offer: "needed". */
function otherSystem() {
  const root = temporaryFolder()
  const at = (...path: string[]) => join(root, ...path)
  const folders = ['etc/apt/preferences.d', 'var/lib/dpkg/info', 'var/lib/dpkg/updates', 'var/lib/apt/lists/partial']
  for (const folder of [...folders, 'var/cache/apt/archives/partial', 'var/log/apt', 'offer', 'bin', 'resources']) {
    mkdirSync(at(folder), { recursive: true })
  }
  function deb(file: string, name: string, version: string, depends = ''): string {
    const source = temporaryFolder()
    const control = `Package: ${name}\nVersion: ${version}\nArchitecture: all\nMaintainer: A <a@b.example>\n${depends}Description: A\n`
    mkdirSync(join(source, 'DEBIAN'))
    writeFileSync(join(source, 'DEBIAN/control'), control)
    execFileSync('dpkg-deb', ['--root-owner-group', '--build', source, at(file)])
    return control
  }

  const control = deb('offer/needed.deb', 'needed', '1.0')
  const offered = readFileSync(at('offer/needed.deb'))
  const place = `Filename: ./needed.deb\nSize: ${offered.length}\nSHA256: ${hash('sha256', offered)}\n`
  writeFileSync(at('offer/Packages'), control + place)
  writeFileSync(at('etc/apt/sources.list'), `deb [trusted=yes] file:${at('offer')} ./\n`)
  writeFileSync(at('var/lib/dpkg/status'), '')
  const configuration = `Dir "${root}";
Dir::State::status "${at('var/lib/dpkg/status')}";
Dir::Bin::dpkg "/usr/bin/dpkg";
Dir::Bin::methods "/usr/lib/apt/methods";
APT::Sandbox::User "root";
DPkg::Options { "--root=${root}"; "--force-not-root"; };
`
  writeFileSync(at('apt.conf'), configuration)
  const env = { PATH: `${at('bin')}:${process.env.PATH}`, APT_CONFIG: at('apt.conf') }
  execFileSync('apt-get', ['update'], { env, stdio: 'ignore' })

  // In place of the dialog for the password.
  writeFileSync(at('bin/pkexec'), '#!/bin/sh\nexec "$@"\n', { mode: 0o755 })
  const script = readFileSync(join(PROJECT_FOLDER, 'tools/packaging/debian/install-update.sh'), 'utf8')
  writeFileSync(at('resources/install-update'), filledIn(script, { NAME: 'my-orvek' }), { mode: 0o755 })
  return {
    deb: (version: string, depends?: string, name = 'my-orvek') => {
      deb('update.deb', name, version, depends)
      return { file: at('update.deb'), sha512: sha512Of(readFileSync(at('update.deb'))) }
    },
    install: (update: { file: string; sha512: string }) => installDeb(update, at('resources'), env),
    installed: () =>
      execFileSync('dpkg-query', [
        '--admindir',
        at('var/lib/dpkg'),
        '-Wf',
        `\${Package} \${Version} \${db:Status-Status}\n`,
      ])
        .toString()
        .trim()
        .split('\n'),
  }
}

test('a .deb comes with the packages that it needs, or not at all', async () => {
  const { deb, install, installed } = otherSystem()
  expect(await install(deb('1.0.0'))).toBe(true)
  expect(installed()).toEqual(['my-orvek 1.0.0 installed'])

  await expect(install(deb('2.0.0', 'Depends: nowhere\n'))).rejects.toThrow('held broken packages')
  await expect(install(deb('2.0.0', '', 'another'))).rejects.toThrow('another application')
  const changed = { ...deb('2.0.0'), sha512: sha512Of('what was verified') }
  await expect(install(changed)).rejects.toThrow('has changed')
  expect(statSync(changed.file, { throwIfNoEntry: false })).toBeUndefined()
  expect(installed()).toEqual(['my-orvek 1.0.0 installed'])

  expect(await install(deb('2.0.0', 'Depends: needed\n'))).toBe(true)
  expect(installed()).toEqual(['my-orvek 2.0.0 installed', 'needed 1.0 installed'])
})
