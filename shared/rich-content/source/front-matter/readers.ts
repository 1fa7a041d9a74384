// Loaded by itself, once a text with properties is read.
import { parse as parseToml } from 'smol-toml'
import { parse as parseYaml } from 'yaml'
import type { FrontMatterReaders } from './read-front-matter'

const readers: FrontMatterReaders = { yaml: (text) => parseYaml(text), toml: (text) => parseToml(text) }

export default readers
