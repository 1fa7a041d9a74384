import { join } from 'node:path'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { filledText } from './outside-values'
import { type AppForm, type AppPointer, isAppForm, isAppId, LINK_SCHEME } from './pointer'
import { readWholeFile } from './whole-file'

const GENERAL_APPLICATION_ID = 'com.quendal.companyapp'
const REQUIRED_FIELDS = ['app', 'name', 'app_id', 'scheme', 'feed'] as const

/** What makes a copy a stamped build: one app, with an identity, link scheme, data folder and feed of its own. */
export interface Brand {
  readonly app: string
  readonly name: string
  readonly app_id: string
  readonly scheme: string
  readonly feed: string
  readonly form?: AppForm
  readonly [further: string]: unknown
}

export function brandFile(resourcesPath: string, env: NodeJS.ProcessEnv): string {
  return env.COMPANY_APP_BRAND_FILE ?? join(resourcesPath, 'brand.json')
}

/** Null when no file is there. One that is there and unusable throws: a stamped build never goes on as a general one. */
export function readBrand(file: string): Brand | null {
  const text = readWholeFile(file)
  if (text === null) return null
  const brand: unknown = JSON.parse(text)
  const refusal = (words: string) => new Error(`company-app: ${file} ${words}`)
  if (!isRecord(brand)) throw refusal('does not hold an object')
  const missing = REQUIRED_FIELDS.filter((field) => filledText(brand[field]) === null)
  if (missing.length > 0) throw refusal(`is missing ${missing.join(', ')}`)
  if (!isAppId(brand.app)) throw refusal(`has an app id that is not valid: ${brand.app}`)
  if (brand.form !== undefined && !isAppForm(brand.form)) throw refusal(`has form ${textOf(brand.form)}`)
  return brand as Brand
}

/** The folder for this copy's data; null for the window layer's default. */
export function dataFolder(env: NodeJS.ProcessEnv, appData: string, brand: Brand | null): string | null {
  return env.COMPANY_APP_USER_DATA || (brand && join(appData, brand.app_id))
}

export function brandPointer(brand: Brand): AppPointer {
  return { kind: 'app', app: brand.app, form: brand.form ?? 'quick' }
}

/** The copy's own identity with the operating system; its apps' identities begin with it. */
export function applicationId(brand: Brand | null): string {
  return brand?.app_id ?? GENERAL_APPLICATION_ID
}

/** The scheme that this copy registers, and on which a browser sign-in returns. */
export function linkScheme(brand: Brand | null): string {
  return brand?.scheme ?? LINK_SCHEME
}
