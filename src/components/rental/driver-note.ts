/*
 * Lets the driver write a note for his shift, or fill it from a template, and saves it through
 * `act`. Typed text and chosen templates share the one `form`, so what is saved is whatever the
 * field holds last.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import DriverNotePopup from './driver-note.popup.vue'
import type { Shifts } from './use-shifts'

export interface Template {
  text: string
}

/** Edits the driver's note for his shift, typed or taken from the office's templates. */
export async function editDriverNote({ shift, act, reload }: Shifts) {
  const texts = await read<string[]>(apiService.url.DOD.App_TemplateMaster_List, {})
  if (texts === undefined) return
  const rows = (texts ?? []).map(text => ({ text }))
  const templates: SelectOptions<Template> = {
    ...selectOne('Chọn mẫu ghi chú', 'text', 'text', rows),
    onSelect([chosen]) {
      // A template replaces the whole text, including what was typed before.
      if (chosen) form.text = chosen.text
    },
  }
  const form = reactive({ text: shift!.Note5 ?? '', templates })
  // An outcome without a value becomes `false`, which keeps the popup and its text open for
  // another try.
  const save = async () => (await act('editNote5', shift!, { entries: { Note5: form.text } })) ?? false
  const isSaved = await dialogService.popup({
    title: 'Ghi chú của tài xế cho chuyến',
    body: DriverNotePopup,
    popupdata: form,
    buttons: [{ text: 'Hủy bỏ' }, { text: 'Lưu', main: true, onTap: save }],
  }).closed
  if (isSaved) await reload()
}
