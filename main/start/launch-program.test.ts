import { mkdirSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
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
