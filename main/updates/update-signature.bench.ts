/*
 * Measures sha512OfFile on a file of 200 MB: first the peak memory it adds, then its time as a
 * ratio to the system's sha512sum.
 */
import { execFileSync } from 'node:child_process'
import { appendFileSync } from 'node:fs'
import { join } from 'node:path'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { sha512OfFile } from './update-signature'

const MEGABYTE = 2 ** 20

benchmark('Hashing an update of 200 MB', async (row) => {
  const file = join(temporaryFolder(), 'update')
  const piece = Buffer.alloc(MEGABYTE, 'an update')
  for (let written = 0; written < 200; written++) appendFileSync(file, piece)

  const before = process.memoryUsage.rss()
  let most = before
  // The digest awaits its reads, so this timer can fire between them. `most` starts at `before`,
  // so the result is not below zero.
  const watch = setInterval(() => {
    most = Math.max(most, process.memoryUsage.rss())
  }, 2)
  await sha512OfFile(file)
  clearInterval(watch)
  row('memory added, in MB', ((most - before) / MEGABYTE).toFixed(1), 'a few')

  const ours = await timeOf(() => sha512OfFile(file), 3)
  row('time, against sha512sum', ratio(ours, await timeOf(() => execFileSync('sha512sum', [file]), 3)))
})
