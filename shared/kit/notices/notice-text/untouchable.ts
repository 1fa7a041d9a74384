import { EMAIL_ADDRESSES, fileNamesWith, wordList } from '../../texts/text-patterns'
import { SNAKE_WORD } from './code-names'
import type { Construct } from './construct'
import { RAW_WEB_LINK } from './links'

/** Whether raw web links are put into words or left as they are. */
export type LinksMode = 'name' | 'keep'

export const FILE_EXTENSIONS = wordList(`
  csv tsv pdf rtf doc docx xls xlsx ppt pptx odt ods pages numbers png jpg jpeg gif svg webp heic heif bmp tif tiff
  mp3 mp4 m4a mov avi mkv wav ogg flac txt md json xml yml yaml toml ini cfg log ics zip epub parquet htm html css
  py ipynb ts tsx js jsx sql sh go rs`)

const CODE_FENCE: Construct = { pattern: /```[\s\S]*?```/g }
const TABLE_ROW: Construct = { pattern: /^[ \t]*\|.*\|[ \t]*$/gm }
// These two also match when unclosed, so that the search goes on behind what it has read.
const SEALED_MARK: Construct = { pattern: /⟦sealed:[^⟧]*⟧?/g, counts: ([mark]) => mark.endsWith('⟧') }
const LINK_TARGET: Construct = { pattern: /\]\([^\s)]+\)?/g, counts: ([target]) => target.endsWith(')') }

const CODE_WITH_BLANKS: Construct = { pattern: /`[^`\r\n \t]*[ \t][^`\r\n]*`/g }
const QUOTATION: Construct = { pattern: /"[^"\r\n]{1,1000}"|“[^”\r\n]{1,1000}”/g }
const MEDIA_TYPE: Construct = {
  pattern: /\b(?:application|audio|font|image|message|model|multipart|text|video)\/[a-z\d][a-z\d.+_-]*/g,
}
const MENTION: Construct = { pattern: /(?<![\w@])@\w+/g }
const ACCOUNT_HANDLE: Construct = {
  pattern: new RegExp(
    String.raw`\b(?:[Uu]ser(?:name)?|[Hh]andle|[Aa]ccount|[Ll]ogin|[Mm]ember)[ \t]+${SNAKE_WORD.pattern.source}`,
    'g',
  ),
}

/** Set aside before anything is rewritten. */
export function whollyUntouchable(links: LinksMode): readonly Construct[] {
  const keptLinks = links === 'keep' ? [RAW_WEB_LINK] : []
  return [CODE_FENCE, TABLE_ROW, SEALED_MARK, LINK_TARGET, ...keptLinks, { pattern: EMAIL_ADDRESSES }]
}

/** Set aside once links and ids are dealt with: names that people gave, which only look like code. */
export const GIVEN_NAMES: readonly Construct[] = [
  CODE_WITH_BLANKS,
  QUOTATION,
  { pattern: fileNamesWith(FILE_EXTENSIONS) },
  MEDIA_TYPE,
  MENTION,
  ACCOUNT_HANDLE,
]
