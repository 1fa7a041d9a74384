import { filledOr, recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { pageKeyOfSection } from './page-keys'
import { SCREEN_KEYS, type ScreenKey, systemScreenKey } from './screens'
import { type PageFile, readPageFile } from './templates'
import { httpsOrNull, textOrNull } from './texts'

/** The files that a page of a site is drawn from. */
export interface SiteFiles {
  readonly organizationId: string
  /** Whether the site names the platform it is made with. */
  readonly madeWithShown: boolean
  readonly header: PageFile
  readonly footer: PageFile
  readonly page: PageFile | null
  readonly pageId: string | null
  readonly assets: { readonly name: string | null; readonly logoUrl: string | null }
  /** The stored page is the platform's standard one for this path, unchanged. */
  readonly pageIsStandardTemplate: boolean
  /** The screens for which the site has files of its own. */
  readonly screens: Readonly<Partial<Record<ScreenKey, PageFile>>>
}

export interface SiteFileOptions {
  /** The platform's own file for a template key, such as `header`. */
  readonly platformFile: (key: string) => Promise<PageFile>
  readonly followedTemplateKey: (key: string) => string
  /** The newest form of a stored file. */
  readonly currentRow: (file: Stored) => Stored | Promise<Stored>
  readonly screenKeys: readonly ScreenKey[]
}

const SECTION_TEMPLATE = 'site:'
const SCREEN_TEMPLATE = 'system:'

/** Stored files name their template by its path or screen, or by its own key. */
function templateKeyOf(stored: string): string {
  if (stored.startsWith(SECTION_TEMPLATE)) return pageKeyOfSection(stored.slice(SECTION_TEMPLATE.length))
  if (!stored.startsWith(SCREEN_TEMPLATE)) return stored
  return SCREEN_KEYS.find((screen) => systemScreenKey(screen) === stored) ?? stored
}

/** The stored file; where the company has left a template as it was, the platform's current form of it. */
async function resolvedFile(
  entry: unknown,
  { platformFile, followedTemplateKey, currentRow }: SiteFileOptions,
): Promise<PageFile | null> {
  if (!isRecord(entry)) return null
  const row = await currentRow(entry)
  const stored = readPageFile(row)
  const template = textOrNull(row.template_key)
  if (!template || row.customized === true) return stored
  const current = await platformFile(followedTemplateKey(templateKeyOf(template)))
  // A newer template may be missing from this copy.
  return current.compiled === null ? stored : current
}

/** Reads the platform's response to a request for a page; null when it is none. */
export async function readSiteFiles(
  row: unknown,
  askedPath: string,
  options: SiteFileOptions,
): Promise<SiteFiles | null> {
  if (!isRecord(row)) return null
  const files = recordOf(row.files)
  const storedScreens = recordOf(files.screens)
  const { name, logo_url } = recordOf(row.assets)
  const isCustomized = row.page_customized === true
  const pageEntry = isCustomized && isRecord(files.page) ? { ...files.page, customized: true } : files.page

  const screenOf = async (screen: ScreenKey) =>
    [screen, await resolvedFile(ownValue(storedScreens, systemScreenKey(screen)), options)] as const
  const [header, footer, page, screens] = await Promise.all([
    resolvedFile(files.header, options).then((file) => file ?? options.platformFile('header')),
    resolvedFile(files.footer, options).then((file) => file ?? options.platformFile('footer')),
    resolvedFile(pageEntry, options),
    Promise.all(options.screenKeys.map(screenOf)),
  ])
  return {
    organizationId: textOr(row.organization_id, ''),
    madeWithShown: row.made_with_shown !== false,
    header,
    footer,
    page,
    pageId: filledOr(row.page_id, null),
    assets: { name: textOrNull(name), logoUrl: httpsOrNull(logo_url) },
    pageIsStandardTemplate: row.page_template_key === SECTION_TEMPLATE + askedPath && !isCustomized,
    screens: Object.fromEntries(screens.filter(([, file]) => file !== null)),
  }
}
