import { firstIdOf } from '@quendal/data/query/first-ids'
import { isRecord } from '@quendal/kit/unknown-value'
import * as React from 'react'
import { bannedSentence } from '../link/banned-substitutes'
import { addressInFrame, WrittenFrame } from './safe-frames'
import { safeHtmlIn } from './safe-html'

/** What stored code gives an element, without anything that would run a script. */
function safeProps(type: unknown, props: unknown): React.Attributes | undefined {
  if (!isRecord(props)) return undefined
  // Only `WrittenFrame` shows a page that is written out.
  const written = Object.keys(props).find((name) => name.toLowerCase() === 'srcdoc' && props[name])
  if (written && typeof type === 'string') throw new Error(bannedSentence(written))
  const { dangerouslySetInnerHTML: markup, src } = props
  if (type === 'iframe' && src) return { ...props, src: addressInFrame(src, props.sandbox) } as React.Attributes
  if (!isRecord(markup) || typeof markup.__html !== 'string') return props
  const __html = safeHtmlIn(typeof type === 'string' ? type : 'div', markup.__html)
  return { ...props, dangerouslySetInnerHTML: { __html } } as React.Attributes
}

/** A row that has just been added gets another id, and what somebody is typing there already must outlast that. */
function withFirstKey(props: React.Attributes | undefined): React.Attributes | undefined {
  const key = firstIdOf(props?.key)
  return key === undefined ? props : { ...props, key }
}

function createElement(type: React.ElementType, props?: unknown, ...children: React.ReactNode[]) {
  if (typeof type === 'string' && type.toLowerCase() === 'script') throw new Error(bannedSentence('script'))
  const shown = type === 'iframe' && isRecord(props) && props.srcDoc ? WrittenFrame : type
  return React.createElement(shown, withFirstKey(safeProps(shown, props)), ...children)
}

function cloneElement(element: React.ReactElement, props?: unknown, ...children: React.ReactNode[]) {
  return React.cloneElement(element, safeProps(element.type, props), ...children)
}

const safe = { ...React, createElement, cloneElement }

/** React as stored code has it, all of whose tags are compiled to calls of `createElement`. */
export const SAFE_REACT = { ...safe, default: safe }
