// Loaded by itself, once a text holds the name of an emoji.
import { nameToEmoji } from 'gemoji'
import type { EmojiTable } from './emoji-engine'

const table: EmojiTable = (name) => (Object.hasOwn(nameToEmoji, name) ? nameToEmoji[name] : undefined)

export default table
