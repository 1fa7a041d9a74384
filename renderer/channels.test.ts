/*
 * Checks by text search that the methods in each bridge contract are called somewhere in the
 * folders that use that bridge. Tests and benchmarks are left out, since a call there would hide
 * an unused channel.
 */
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { FIRST_SCREEN_METHODS, SCREENS_METHODS, STRIP_METHODS } from '@quendal/bridges/contract'
import { expect, test } from 'vitest'

test.for([
  { folders: '{first-screen,sign-in}', methods: FIRST_SCREEN_METHODS },
  { folders: '{screens,sign-in}', methods: SCREENS_METHODS },
  { folders: 'strip', methods: STRIP_METHODS },
])('every channel of its bridge has a caller in $folders', ({ folders, methods }) => {
  const source = globSync(join(import.meta.dirname, folders, '**/*.{ts,tsx}'))
    .filter((file) => !/\.(test|bench)\./.test(file))
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n')
  // Matches both bridge.name( and bridge?.name(. A call through a variable of another name is not
  // found, and its channel would be listed as lacking a caller.
  expect(Object.keys(methods).filter((name) => !new RegExp(`bridge\\??\\.${name}\\(`).test(source))).toEqual([])
})
