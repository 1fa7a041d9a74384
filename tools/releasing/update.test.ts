import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { DESCRIPTION_FILE, type PackageForm, parseRelease } from '@quendal/window-layer/updates/release'
import { describe, expect, test } from 'vitest'
import { updateRefusal } from '../../main/updates/update-signature'
import { identityOf } from '../packaging/identity'
import { makeOneFile } from '../packaging/one-file'
import { smallCopy } from '../packaging/testing/small-copy'
import { smallDeb } from '../packaging/testing/small-deb'
import { newKeys } from './keys'
import { releaseUpdate } from './update'

const keys = newKeys()

async function packageOf(form: PackageForm, version: string): Promise<string> {
  if (form === 'deb') return smallDeb(version)
  const packing = await smallCopy(version, `package.${form}`)
  await makeOneFile(packing)
  return packing.out
}

describe.each(['one-file', 'deb'] as const)('the form %s', (form) => {
  test('is released so that the application takes it', async () => {
    const to = join(temporaryFolder(), 'linux')
    await releaseUpdate({ file: await packageOf(form, '1.10.0'), version: '1.10.0', to, keys })
    const release = parseRelease(readFileSync(join(to, DESCRIPTION_FILE[form]), 'utf8'))
    expect(readdirSync(to)).toEqual([DESCRIPTION_FILE[form], release.path])
    expect([release.version, await updateRefusal(join(to, release.path), release, keys.pageKey)]).toEqual([
      '1.10.0',
      null,
    ])
  })

  test('is refused, with nothing written, under a version that is bad, not its own, or not higher', async () => {
    const to = temporaryFolder()
    const file = await packageOf(form, '1.9.0')
    await releaseUpdate({ file: await packageOf(form, '1.10.0'), version: '1.10.0', to, keys })
    const before = readdirSync(to)
    await expect(releaseUpdate({ file, version: '../2', to, keys })).rejects.toThrow('is no version')
    await expect(releaseUpdate({ file, version: '2.0.0', to, keys })).rejects.toThrow('holds 1.9.0')
    await expect(releaseUpdate({ file, version: '1.9.0', to, keys })).rejects.toThrow('must rise')
    expect(readdirSync(to)).toEqual(before)
  })
})

test('a feed takes only packages, of one application, under one key', async () => {
  const to = temporaryFolder()
  const refusalOf = (file: string, own = keys) =>
    releaseUpdate({ file, version: '2.0.0', to, keys: own }).then(
      () => null,
      ({ message }: Error) => message,
    )
  const other = await smallCopy('2.0.0', 'other')
  const brand = {
    app: 'orders',
    name: 'Orders',
    app_id: 'com.northwind.orders',
    scheme: 'northwind',
    feed: 'https://a',
  }
  await makeOneFile({ ...other, identity: identityOf(brand) })
  const ours = await packageOf('one-file', '2.0.0')
  await releaseUpdate({ file: await packageOf('deb', '1.0.0'), version: '1.0.0', to, keys })

  const before = readdirSync(to)
  expect(await refusalOf(import.meta.filename)).toContain('is no package')
  expect(await refusalOf(other.out)).toContain('com.northwind.orders')
  expect(await refusalOf(ours, newKeys())).toContain('Another key signed')
  expect(readdirSync(to)).toEqual(before)
  expect(await refusalOf(ours)).toBeNull()
})
