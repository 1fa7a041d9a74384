import { Fragment } from 'react'
import { splitIdentifier } from './name-fit'

/** A name that breaks at spaces and between the parts of identifiers, and never within a part. */
export const NamePieces = ({ name }: { readonly name: string }) =>
  name.split(/(\s+)/).map((word, index) =>
    index % 2 === 1 ? (
      word
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: The parts have no names of their own.
      <Fragment key={index}>
        {splitIdentifier(word).map((piece, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: The parts have no names of their own.
          <Fragment key={at}>
            {at > 0 && <wbr />}
            <span className="whitespace-nowrap" data-graph-name-word>
              {piece}
            </span>
          </Fragment>
        ))}
      </Fragment>
    ),
  )
