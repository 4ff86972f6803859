import { reactive, ref } from 'vue'
import type { StoredPhoto } from '@/records/files'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { PopupButton } from '@/services/dialogs/layers'
import ViewPhotoPopup from './view-photo.popup.vue'

interface ViewPhotos<Photo> {
  title?: string
  /** Removes the photo in sight, after its button has closed the viewer. If absent, there is no such button. */
  remove?: (photo: Photo) => unknown
  /** Whether a photo may be removed; by default all may. */
  removable?: (photo: Photo) => boolean
}

/** Shows one photo over the whole screen, with buttons for the ones before and after it in the list. */
export function viewPhotos<Photo extends StoredPhoto>(
  list: Photo[],
  first: Photo,
  { title = 'Hình ảnh chứng từ', remove, removable = () => true }: ViewPhotos<Photo> = {},
) {
  // A copy, since the list may be loaded again meanwhile.
  const photos = [...list]
  const place = ref(photos.indexOf(first))
  const popupdata = reactive({ src: first.AttachmentFile, turn })

  function turn(step: number) {
    const next = photos[place.value + step]
    if (!next) return
    place.value += step
    popupdata.src = next.AttachmentFile
  }
  /** A button that leaves the viewer open. */
  const tool = (text: string, icon: string, run: () => unknown): PopupButton => ({
    text,
    icon,
    async onTap() {
      await run()
      return false
    },
  })
  const download = async () => (await import('@/services/files/download')).downloadFile(popupdata.src)

  dialogService.popup({
    title,
    body: ViewPhotoPopup,
    popupdata,
    cssClass: 'full-screen',
    buttons: [
      { text: 'Đóng' },
      ...(remove
        ? [
            {
              text: 'Xóa',
              icon: 'delete-o',
              disabled: () => !removable(photos[place.value]),
              onTap: () => void remove(photos[place.value]),
            },
          ]
        : []),
      tool('Tải về', 'down', download),
      { ...tool('Hình trước', 'arrow-left', () => turn(-1)), disabled: () => place.value <= 0 },
      { ...tool('Hình sau', 'arrow', () => turn(1)), disabled: () => place.value >= photos.length - 1 },
    ],
  })
}
