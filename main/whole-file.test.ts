/*
 * Runs the whole-file writer and reader against a real file system, where folders placed in a
 * file's way make the writing, renaming or reading fail.
 */
import { mkdirSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
import { readWholeFile, writeWholeFile } from './whole-file'

test('makes the folder, and gives the file its mode also over a leftover with a wider one', () => {
  const folder = join(temporaryFolder(), 'kept')
  const file = join(folder, 'a.json')
  const options = { temporaryEnding: '.writing', mode: 0o600, folderMode: 0o700 }
  writeWholeFile(file, 'first', options)
  // Stands for an interrupted write. If it were reused, its 0o644 would survive the rename, since
  // a mode counts only at creation.
  writeFileSync(`${file}.writing`, 'cut off', { mode: 0o644 })
  writeWholeFile(file, 'second', options)
  expect([readdirSync(folder), readWholeFile(file)]).toEqual([['a.json'], 'second'])
  // The mask drops the file type bits that `mode` also holds.
  expect([statSync(folder).mode & 0o777, statSync(file).mode & 0o777]).toEqual([0o700, 0o600])
})

test('a write that fails leaves the old content', () => {
  const file = join(temporaryFolder(), 'a.json')
  writeWholeFile(file, 'old')
  // Removing the leftover without `recursive` throws on a folder, before the rename can touch
  // `a.json`.
  mkdirSync(`${file}.tmp`)
  expect(() => writeWholeFile(file, 'new')).toThrow()
  expect(readWholeFile(file)).toBe('old')
})

test('a rename that fails leaves no temporary file', () => {
  const folder = temporaryFolder()
  // A file cannot be renamed onto a folder, so only the last step fails, with the temporary file
  // already written.
  mkdirSync(join(folder, 'taken'))
  expect(() => writeWholeFile(join(folder, 'taken'), 'new')).toThrow()
  expect(readdirSync(folder)).toEqual(['taken'])
})

test('only a file that is not there reads as null', () => {
  const folder = temporaryFolder()
  expect(readWholeFile(join(folder, 'none'))).toBeNull()
  expect(() => readWholeFile(folder)).toThrow('EISDIR')
})
