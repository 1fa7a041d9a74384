import type { AppletReport } from '@quendal/applets/contract'
import { globalSlot } from '@quendal/kit/global-slot'
import { runtimeClassCompiler } from './attach-applet-css'
import { classesIn } from './page-classes'

const MOST_NAMED = 12
const ADVICE =
  "these classes are not in the host's stylesheet, so they draw nothing (white text lands on the light page) — use the theme tokens: bg-background, bg-card, bg-muted, bg-primary with text-primary-foreground, text-foreground, text-muted-foreground, border-border"

const SOURCE_FILE = /\.[cm]?[jt]sx?$/i
const WRITTEN = /\bclassName\s*=\s*(?:"([^"]*)"|'([^']*)'|\{([^{}]{0,2000})\})/g
const TEXTS = /"([^"\n]*)"|'([^'\n]*)'|`([^`]*)`/g
const UTILITY = /^!?(?:[a-z\d@*-]+:)*-?[a-z][a-z\d]*-(?:[^\s[\]]|\[[^\s[\]]*\])+$/

/** What the files write as classes that look like utilities. */
export function writtenUtilities(files: Readonly<Record<string, string>>): string[] {
  const texts = Object.entries(files)
    .filter(([file]) => SOURCE_FILE.test(file))
    .flatMap(([, source]) => Array.from(source.matchAll(WRITTEN)))
    .flatMap(
      ([, double, single, code]) =>
        double ?? single ?? Array.from((code ?? '').matchAll(TEXTS), (text) => text.slice(1).join('')),
    )
  const names = texts.flatMap((text) => text.split(/\s+/))
  return [...new Set(names)].filter((name) => UTILITY.test(name) && !/^(?:group|peer)\//.test(name))
}

/** Tells the author once of classes that nothing has rules for. */
export async function reportUnstyledClasses(
  files: Readonly<Record<string, string>>,
  covered: ReadonlySet<string>,
  where: string,
  report: (report: AppletReport) => void,
): Promise<void> {
  const reported = globalSlot('quendal.applets.unstyled-reported', () => new Set<string>())
  const open = writtenUtilities(files).filter((name) => !covered.has(name))
  if (open.length === 0 || reported.has(where)) return
  const drawn = new Set(classesIn((await runtimeClassCompiler()).build(open)))
  const unstyled = open.filter((name) => !drawn.has(name))
  if (unstyled.length === 0 || reported.has(where)) return
  reported.add(where)
  const more = unstyled.length > MOST_NAMED ? ` (+${unstyled.length - MOST_NAMED} more)` : ''
  const message = `${unstyled.slice(0, MOST_NAMED).join(', ')}${more}: ${ADVICE}.`
  report({ code: 'page_unstyled_classes', message, retryable: false, where })
}
