import { isHtmlBlockTagName } from '@quendal/rich-content/html-blocks'

/** A pattern for the rest of a tag behind its name, up to its bracket. Quotes may hold other brackets. */
export const REST_OF_TAG = String.raw`(?=[\s/>])([^<>"']*(?:(?:"[^"]*"|'[^']*')[^<>"']*)*)>`

/** A whole tag: its slash, its name, and the rest. */
export const TAG = new RegExp(String.raw`<(/?)([a-z][\w:-]*)${REST_OF_TAG}`, 'gi')

/** Tags that open or close a block inside a line would tear it apart. Their text stays. */
export const withoutBlockTags = (text: string): string =>
  text.includes('<') ? text.replaceAll(TAG, (tag, _slash, name: string) => (isHtmlBlockTagName(name) ? '' : tag)) : text

const BLOCK_START =
  /^<\/?(?:h[1-6]|ul|ol|li|blockquote|pre|hr|table|thead|tbody|tr|th|td|div|figure|section)(?=[\s/>])/i

/** Whether the text begins with an element that stands on lines of its own. */
export const startsWithBlockTag = (text: string): boolean => BLOCK_START.test(text)
