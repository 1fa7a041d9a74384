import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
import { brandFile, brandPointer, dataFolder, readBrand } from './brand'

const brand = { app: 'crm', name: 'Acme', app_id: 'com.acme.crm', scheme: 'acme', feed: 'https://a.example', more: 1 }

function fileWith(text: string): string {
  const file = join(temporaryFolder(), 'brand.json')
  writeFileSync(file, text)
  return file
}

test('a copy is stamped by the file in its resources, or by the one that the environment names', () => {
  const resources = temporaryFolder()
  expect(readBrand(brandFile(resources, {}))).toBeNull()
  expect(readBrand(brandFile(resources, { COMPANY_APP_BRAND_FILE: fileWith(JSON.stringify(brand)) }))).toEqual(brand)
})

test.for([
  [{ ...brand, name: '', feed: 3 }, 'is missing name, feed'],
  [{ ...brand, app: 'a b' }, 'has an app id that is not valid: a b'],
  [{ ...brand, form: 'Built' }, 'has form Built'],
  [{ ...brand, form: null }, 'has form null'],
  [null, 'does not hold an object'],
] as const)('%j is refused: %s', ([content, words]) => {
  const file = fileWith(JSON.stringify(content))
  expect(() => readBrand(file)).toThrow(`company-app: ${file} ${words}`)
})

test('a file that cannot be read or parsed never makes a general build', () => {
  expect(() => readBrand(fileWith('{'))).toThrow(SyntaxError)
  expect(() => readBrand(temporaryFolder())).toThrow('EISDIR')
})

test.for([
  ['/chosen', brand, '/chosen'],
  ['', brand, '/data/com.acme.crm'],
  [undefined, null, null],
] as const)('the data folder with %j asked for and the brand %j', ([asked, stamped, folder]) => {
  expect(dataFolder({ COMPANY_APP_USER_DATA: asked }, '/data', stamped)).toBe(folder)
})

test("the brand's form is only a default, which a remembered form overrules", () => {
  expect({ brand: brandPointer(brand), brandPointer: brandPointer({ ...brand, form: 'built' }) }).toEqual({
    brand: { kind: 'app', app: 'crm', form: 'quick' },
    brandPointer: { kind: 'app', app: 'crm', form: 'built' },
  })
})
