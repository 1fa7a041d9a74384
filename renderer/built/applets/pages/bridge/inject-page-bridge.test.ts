import { expect, test } from 'vitest'
import { injectPageBridge } from './inject-page-bridge'

const place = (html: string) =>
  injectPageBridge(html, 'n', 's').replace(/<script data-orvek-bridge="3" nonce=s>[\s\S]*?<\/script>/, () => '·')

test.for([
  ['<html><HEAD lang="a"><title>x</title></HEAD>', '<html><HEAD lang="a">·<title>x</title></HEAD>'],
  ['<!-- <head> --><html><head></head></html>', '<!-- <head> --><html><head>·</head></html>'],
  ['<!doctype html><html><body>', '<!doctype html><html>·<body>'],
  [' <!doctype html><p>', ' <!doctype html>·<p>'],
  ['<header><p>', '·<header><p>'],
  ['<script>"<head>"</script>', '·<script nonce=s>"<head>"</script>'],
] as const)('%s', ([html, expected]) => expect(place(html)).toBe(expected))

test('a page gets its bridge once, and its nonce as it is', () => {
  const once = injectPageBridge('<p>', "$&'", 's')
  expect(injectPageBridge(once, 'other', 'other')).toBe(once)
  expect(once).toContain(`"nonce":"$&'"`)
})
