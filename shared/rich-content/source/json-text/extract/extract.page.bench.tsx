/*
 * Gives a shared benchmark four ways of reading and ten awkward fragments. The second reader opens
 * an object first, so that the text can count as one document to repair.
 */
import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { parseJsonLenient } from '../lenient'
import { extractJsonBlocks } from '.'

benchmarkReaders(
  'JSON in texts',
  {
    'what is found in an answer': (text) => extractJsonBlocks(text, { allowFuzzy: true }),
    'what is found in a document': (text) => extractJsonBlocks(`{"a": ${text}`),
    'what is found while it arrives': (text) => extractJsonBlocks(text, { isStreaming: true }),
    'mathematics in strings': (text) => parseJsonLenient(`["${text}"]`),
  },
  ['\\"', '\\', '"a" ', "'", '{"a":1},', '[1,2 ', ',}', '}', 'True ', '\\frac'],
)
