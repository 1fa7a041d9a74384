/*
 * Feeds each Markdown file in this folder to describeCuts and compares the joined lines with the
 * .cuts.txt snapshot that stands beside it.
 */
import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { describeCuts } from '../../../testing/describe-cuts'

test.for(globSync('*.md', { cwd: import.meta.dirname }))('the whole answer %s', async (name) => {
  const path = join(import.meta.dirname, name)
  const cuts = describeCuts(readFileSync(path, 'utf8'))
  await expect(`${cuts.join('\n')}\n`).toMatchFileSnapshot(path.replace('.md', '.cuts.txt'))
})
