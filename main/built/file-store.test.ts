import { existsSync, mkdirSync, readdirSync, readFileSync, rmdirSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test, vi } from 'vitest'
import { jsonFileStore } from './file-store'

const isText = (value: unknown) => typeof value === 'string'

function storeOver(content: string) {
  const file = join(temporaryFolder(), 'app.json')
  writeFileSync(file, content)
  const report = vi.fn()
  return { store: jsonFileStore(file, report), report, file, onDisk: () => readFileSync(file, 'utf8') }
}

test('the first value makes folder and file, for the owner alone', () => {
  const file = join(temporaryFolder(), 'built', 'app.json')
  const report = vi.fn()
  const store = jsonFileStore(file, report)
  store.delete('absent')
  expect({ value: store.get('constructor', isText), exists: existsSync(file), report: report.mock.calls }).toEqual({
    value: null,
    exists: false,
    report: [],
  })

  store.set('a', 'one')
  expect({ mode: statSync(file).mode & 0o777, files: readdirSync(dirname(file)) }).toEqual({
    mode: 0o600,
    files: ['app.json'],
  })
})

test('every write is compact and carries over the keys that it does not know', () => {
  const { store, onDisk } = storeOver('{\n "theirs": [1],\n "a": "one" }')
  expect([store.get('a', isText), store.get('theirs', isText)]).toEqual(['one', null])
  store.set('b', 'two')
  store.delete('a')
  expect(onDisk()).toBe('{"theirs":[1],"b":"two"}')
})

test.each([
  ['["a"]', []],
  ['null', []],
  ['{"a":"on', [['built sign-in file unreadable', expect.stringContaining('SyntaxError')]]],
])('a file that holds %s is empty, and stays until the first write', (content, reports) => {
  const { store, report, onDisk } = storeOver(content)
  expect({ value: store.get('0', isText), report: report.mock.calls, onDisk: onDisk() }).toEqual({
    value: null,
    report: reports,
    onDisk: content,
  })
  store.set('a', 'one')
  expect(onDisk()).toBe('{"a":"one"}')
})

test('a write that fails throws, leaves the file whole, and is made up for once it can be', () => {
  const { store, file, onDisk } = storeOver('{"a":"one"}')
  mkdirSync(`${file}.writing`)
  expect(() => store.set('a', 'two')).toThrow()
  store.catchUp()
  expect({ value: store.get('a', isText), onDisk: onDisk() }).toEqual({ value: 'two', onDisk: '{"a":"one"}' })
  rmdirSync(`${file}.writing`)
  store.catchUp()
  expect(onDisk()).toBe('{"a":"two"}')
})
