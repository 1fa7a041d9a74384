import { EMAIL_ADDRESSES, fileNamesWith, wordList } from '../../texts/text-patterns'

// biome-ignore lint/suspicious/noControlCharactersInRegex: a terminal's colour codes begin with the escape character
const ESCAPE_SEQUENCES = /\u001b\[[0-?]*[ -/]*[@-~]/g
/** What is left of a colour code after a log has dropped the escape character. */
const LEFT_OVER_CODES = /\[\d{1,3}(?:;\d{1,3})*m/g

const PLACEHOLDERS = /\{[a-z][^{}:"=;]*\}/gi
const WEB_ADDRESSES = /https?:\/\/\S+/gi
const FILE_NAMES = fileNamesWith(
  wordList('pdf png jpg jpeg gif webp svg doc docx xls xlsx csv txt md json mp3 mp4 mov wav zip ppt pptx'),
)

export function withoutColourCodes(text: string): string {
  return text.replace(ESCAPE_SEQUENCES, '').replace(LEFT_OVER_CODES, '')
}

/** The text without what a person may have named themselves, so that "gpt-4_notes.pdf" sets off no rule. */
export function maskedForScan(text: string): string {
  return [PLACEHOLDERS, WEB_ADDRESSES, EMAIL_ADDRESSES, FILE_NAMES].reduce(
    (rest, mask) => rest.replace(mask, ' '),
    text,
  )
}
