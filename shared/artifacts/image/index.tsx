import { textFieldOf } from '@quendal/kit/unknown-value'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { ContentImage } from '@quendal/rich-content/media/content-image'
import { FileMedia } from '@quendal/rich-content/media/file-media'
import { ImageLoading } from '@quendal/rich-content/media/image-boxes'
import { useOptionalMediaClient } from '@quendal/rich-content/media/media-client'

const LARGEST = 'max-h-[400px] max-w-full'

/** One picture, as large as its place allows. */
export default function ImageArtifact({ raw = '', data, metadata, isStreamActive = false }: ArtifactProps) {
  const client = useOptionalMediaClient()
  const address = typeof data === 'string' ? data : textFieldOf(data, 'url') || raw
  const alt = textFieldOf(metadata, 'title') || 'Image'
  return (
    <div className="flex justify-center">
      {isStreamActive ? (
        // While the address still arrives, each beginning of it would be asked for, and fail.
        <ImageLoading alt={alt} block />
      ) : client ? (
        <FileMedia mediaRef={address} alt={alt} size="fill" fit="contain" rounded="md" className={LARGEST} />
      ) : (
        // Only the application around can turn a stored file into a picture. What lies on the web needs nobody's help.
        address && <ContentImage block src={address} alt={alt} className={`rounded-md object-contain ${LARGEST}`} />
      )}
    </div>
  )
}
