import { computed, reactive, type Ref } from 'vue'
import { selectOne } from '@/controls/select'
import { openExternalUrl } from '@/device/links'
import { controlsOf } from '../../trip/stop/controls'
import type { StopContact } from '../../trip/stop/page'
import { showsContacts } from '../../trip/stop/stop-facts'
import type { AtStop } from '../../trip/stop/stop-session'
import { hasRunningFoot } from './conditions'

type Person = NonNullable<AtStop['stop']['ListContact']>[number]

/** The person whom the driver can call at a stop: its receiver, or one of the people who placed the orders. */
export function useContact(at: Ref<AtStop | undefined>) {
  /** The people to choose from. Each load of the stop starts with the first one again. */
  const people = computed(() => {
    if (!at.value || !hasRunningFoot(at.value) || !showsContacts(at.value)) return undefined
    const data = at.value.stop.ListContact ?? []
    const title = at.value.trip.IsMobileUsingContactOrder ? 'Nhân viên bán hàng' : 'Người liên hệ đặt đơn'
    return reactive({
      ...selectOne<Person>(title, 'ContactName', 'ContactTelNo', data, data[0]),
      subDataTextField: 'ContactTelNo' as const,
    })
  })
  const contact = computed((): StopContact | undefined => {
    if (people.value) {
      const number = people.value.lstSelected[0]?.ContactTelNo
      return { call: number ? { text: number, run: () => openExternalUrl(`tel:${number}`) } : undefined }
    }
    const [call] = at.value ? controlsOf(at.value, 'receiver') : []
    return call && { name: at.value?.stop.ReceiveBy, call }
  })
  return { contact, people }
}
