/*
 * Feeds made-up kernel connection lists to `isFromOtherAccount` and checks when the sender on a
 * loopback connection counts as somebody else.
 */
import { expect, test } from 'vitest'
import { isFromOtherAccount } from './other-account'

const socket = { localAddress: '127.0.0.1', localPort: 22170, remoteAddress: '127.0.0.1', remotePort: 50000 }
const STRANGER = 12_345

const row = (from: string, to: string, state: string, owner: number, inode: number) =>
  `   7: 0100007F:${from} 0100007F:${to} ${state} 00000000:00000000 00:00000000 00000000 ${owner} 0 ${inode} 1 0`
const ours = (state = '01') => row('569A', 'C350', state, process.getuid?.() ?? 0, 71)
const theirs = (owner: number, inode = 72) => row('C350', '569A', '01', owner, inode)

test.each<[string, string[][], boolean]>([
  ['the person', [[ours(), theirs(process.getuid?.() ?? 0)]], false],
  ['a relay that the system runs', [[ours(), theirs(0)]], false],
  ['the browser outside of a virtual machine', [[ours()]], false],
  ['another account', [[ours(), theirs(STRANGER)]], true],
  ['somebody who left before', [[ours('08')]], true],
  ['somebody who left while the list was read', [[ours()], []], true],
  ['somebody whose row moved while the list was read', [[ours()], [theirs(STRANGER), ours()]], true],
  ['somebody who left while their last bytes were still on the way', [[ours(), theirs(0, 0)]], true],
])('%s', (_who, lists, isOther) => {
  // The last list repeats, so a case with one list shows the same rows to both reads.
  const reads = [...lists]
  const read = () => (reads.length > 1 ? reads.shift() : reads[0]) ?? []
  expect(isFromOtherAccount(socket, read)).toBe(isOther)
})
