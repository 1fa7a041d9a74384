import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { nameAtAGlance } from '@quendal/kit/name-as-seen'

const NAME = /^(?:Generic)?Name(?:\[(\w+)[^\]]*\])?=(.*)$/gm

/** What the programs in these folders of desktop entries are called in the person's language, without our own apps. */
export async function programNames(folders: readonly string[]): Promise<readonly string[]> {
  const { language } = new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale)
  const files = await Promise.all(folders.map(entriesIn))
  const texts = await Promise.all(files.flat().map((file) => readFile(file, 'utf8').catch(() => '')))
  const names = texts
    .filter((text) => !text.includes('\nX-Quendal-App='))
    .flatMap((text) => [...text.matchAll(NAME)])
    .filter(([, locale]) => locale === undefined || locale === language)
  return [...new Set(names.map(([, , name = '']) => nameAtAGlance(name)))]
}

/** Whether a person could take one for the other: "Firefox" for "Firefox ESR", or "Software Update" for "Software". */
export function isLikeProgram(appName: string, programs: readonly string[]): boolean {
  const app = nameAtAGlance(appName)
  return programs.some((program) => ` ${program}`.includes(` ${app}`) || `${app} `.startsWith(`${program} `))
}

async function entriesIn(folder: string): Promise<readonly string[]> {
  // Few computers have all of the folders.
  const names = await readdir(folder, { recursive: true }).catch(() => [])
  return names.filter((name) => name.endsWith('.desktop')).map((name) => join(folder, name))
}
