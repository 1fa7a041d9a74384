import { execFileSync } from 'node:child_process'
import { hash } from 'node:crypto'
import { appendFileSync, copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'

const FOLDERS = [
  'etc/apt/preferences.d',
  'var/lib/dpkg/info',
  'var/lib/dpkg/updates',
  'var/lib/apt/lists/partial',
  'var/cache/apt/archives/partial',
  'var/log/apt',
  'offer',
  'bin',
]

/** A system of its own for the real package manager, with packages on offer. */
export function otherSystem() {
  const root = temporaryFolder()
  const at = (...path: string[]) => join(root, ...path)
  for (const folder of FOLDERS) mkdirSync(at(folder), { recursive: true })
  writeFileSync(at('offer/Packages'), '')
  writeFileSync(at('etc/apt/sources.list'), `deb [trusted=yes] file:${at('offer')} ./\n`)
  writeFileSync(at('var/lib/dpkg/status'), '')
  const configuration = `Dir "${root}";
Dir::State::status "${at('var/lib/dpkg/status')}";
Dir::Bin::dpkg "/usr/bin/dpkg";
Dir::Bin::methods "/usr/lib/apt/methods";
APT::Sandbox::User "root";
DPkg::Options { "--root=${root}"; "--force-not-root"; "--force-script-chrootless"; };
`
  writeFileSync(at('apt.conf'), configuration)
  const admin = at('var/lib/dpkg')
  const env = {
    PATH: `${at('bin')}:${process.env.PATH}`,
    APT_CONFIG: at('apt.conf'),
    DPKG_ADMINDIR: admin,
    DPKG_ROOT: root,
    DPKG_FORCE: 'not-root,script-chrootless',
  }
  const apt = (...args: string[]) => execFileSync('apt-get', args, { env, stdio: 'pipe' })
  // In place of the dialog for the password.
  writeFileSync(at('bin/pkexec'), '#!/bin/sh\nexec "$@"\n', { mode: 0o755 })

  /** Makes a package without files. */
  function emptyDeb(name: string, version: string, depends = ''): { file: string; control: string } {
    const [source, out] = [temporaryFolder(), join(temporaryFolder(), `${name}.deb`)]
    const control = `Package: ${name}\nVersion: ${version}\nArchitecture: all\nMaintainer: A <a@b.example>\n${depends}Description: A\n`
    mkdirSync(join(source, 'DEBIAN'))
    writeFileSync(join(source, 'DEBIAN/control'), control)
    execFileSync('dpkg-deb', ['--root-owner-group', '--build', source, out], { stdio: 'pipe' })
    return { file: out, control }
  }

  return {
    at,
    env,
    emptyDeb,
    /** The system learns of it with its next `apt-get update`. */
    offer(name: string): void {
      const { file, control } = emptyDeb(name, '1.0')
      copyFileSync(file, at('offer', `${name}.deb`))
      const content = readFileSync(file)
      const place = `Filename: ./${name}.deb\nSize: ${content.length}\nSHA256: ${hash('sha256', content)}\n\n`
      appendFileSync(at('offer/Packages'), control + place)
    },
    updateLists: () => void apt('update'),
    install: (file: string) => void apt('install', '--yes', file),
    remove: (name: string) => void apt('remove', '--yes', name),
    /** Counts all that the package depends on as installed. */
    bringDependenciesOf(file: string): void {
      const depends = execFileSync('dpkg-deb', ['--field', file, 'Depends']).toString()
      for (const name of depends
        .trim()
        .split(/ *[,|] */)
        .map((each) => each.replace(/ .*/, ''))) {
        writeFileSync(join(admin, 'info', `${name}.list`), '')
        const facts =
          'Status: install ok installed\nArchitecture: all\nMaintainer: A <a@b.example>\nVersion: 99\nDescription: A'
        appendFileSync(join(admin, 'status'), `Package: ${name}\n${facts}\n\n`)
      }
    },
    /** Leaves what a power cut does while the package is being set up. */
    cutPower(name: string): void {
      const facts = readFileSync(join(admin, 'status'), 'utf8')
        .split('\n\n')
        .find((each) => each.startsWith(`Package: ${name}\n`))
      writeFileSync(join(admin, 'updates/0001'), `${facts}\n`.replace('ok installed', 'ok half-configured'))
    },
    /** The version that is installed, or nothing. */
    installed: (name: string) =>
      execFileSync('dpkg-query', ['-Wf', `\${Package} \${db:Status-Status} \${Version}\n`], { env })
        .toString()
        .split('\n')
        .find((line) => line.startsWith(`${name} installed `))
        ?.split(' ')[2],
  }
}
