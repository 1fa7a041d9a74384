import { readFileSync, statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { pictures } from '@quendal/window-layer/pictures'
import type { Brand } from '../../main/brand'
import { isAppForm, isAppId } from '../../main/pointer'
import { isPackageName, isScheme, packageNameOf } from './identity'
import { JsonFields } from './json-fields'

/** Menus and docks show icons at up to twice this size. */
const LEAST_ICON_PX = 128

interface Branding {
  readonly brand: Brand
  /** The company's icon, as a PNG. */
  readonly icon: Uint8Array
}

/** A brand as a person wrote it. Beside what a copy reads, it names the icon, a file beside it. */
export function readBranding(file: string): Branding {
  const fields = new JsonFields(file)
  const iconNamed = (name: string) => pngOf(join(dirname(file), name))
  const form = fields.text('form', '"quick" or "built", or left out', (value) => value === '' || isAppForm(value))
  const brand = {
    app: fields.text('app', 'the id of an app', isAppId),
    name: fields.text('name'),
    app_id: fields.text('app_id', 'an identity, as in "com.example.orders"', (id) => isPackageName(packageNameOf(id))),
    scheme: fields.text('scheme', 'a link scheme of its own, as in "example-orders"', isScheme),
    feed: fields.text('feed', 'the https address of its updates', (value) => URL.parse(value)?.protocol === 'https:'),
    ...(isAppForm(form) && { form }),
  }
  const wanted = `a picture beside this file, square and at least ${LEAST_ICON_PX} pixels wide`
  const icon = iconNamed(fields.text('icon', wanted, (name) => iconNamed(name).length > 0))
  fields.check()
  return { brand, icon }
}

/** Empty for a file that can be no icon, or is not there. */
function pngOf(file: string): Uint8Array {
  const picture = statSync(file, { throwIfNoEntry: false })?.isFile() ? pictures.decode(readFileSync(file)) : null
  const fits = picture !== null && picture.width === picture.height && picture.width >= LEAST_ICON_PX
  return fits ? picture.toPng() : new Uint8Array()
}
