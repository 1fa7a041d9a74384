import { chmodSync, mkdirSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test, vi } from 'vitest'
import { launchProgram } from './launch-program'

test('entries run what stays when the next version clears this one’s folder away', () => {
  const home = temporaryFolder()
  const folder = join(home, 'versions/1.0.0.abc')
  mkdirSync(folder, { recursive: true })
  expect(launchProgram(folder, undefined)).toBe(join(folder, 'launch'))
  symlinkSync('versions/1.0.0.abc', join(home, 'current'))
  expect(launchProgram(folder, undefined)).toBe(join(home, 'launch'))
  expect(launchProgram(folder, '/My.AppImage')).toBe('/My.AppImage')
})

test('entries run no file whose place another account could take', () => {
  const computer = temporaryFolder()
  const [home, shared, copy] = ['home', 'shared', 'copy'].map((name) => join(computer, name)) as [
    string,
    string,
    string,
  ]
  for (const folder of [home, join(shared, 'mine')]) mkdirSync(folder, { recursive: true })
  chmodSync(shared, 0o1777)
  vi.stubEnv('HOME', home)
  onTestFinished(() => void vi.unstubAllEnvs())
  const runs = (file: string) => launchProgram(copy, file)
  for (const file of [join(shared, 'My.AppImage'), join(shared, 'mine/My.AppImage')]) {
    expect(runs(file)).toBe(join(copy, 'launch'))
  }
  expect(runs(join(home, 'My.AppImage'))).toBe(join(home, 'My.AppImage'))
})
