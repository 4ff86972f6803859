import type { COTOContainer } from '../../src/records/container.ts'
import { refuse, type Asked, type Rules } from './rules.ts'

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'
/** The value of a digit or letter in a container's number. Letters count from 10 on, without the multiples of 11. */
const valueOf = (sign: string) => {
  const place = letters.indexOf(sign)
  return place < 0 ? Number(sign) : 10 + place + Math.floor((9 + place) / 10)
}

/** The last digit follows from the ten signs before it, as ISO 6346 has it. */
export function checkDigit(number: string): number {
  const total = [...number.slice(0, 10)].reduce((sum, sign, i) => sum + valueOf(sign) * 2 ** i, 0)
  return (total % 11) % 10
}

const isValid = (number: string) => /^[A-Z]{3}[UJZ]\d{7}$/.test(number) && checkDigit(number) === Number(number[10])

type Numbers = Asked<{ ListContainer?: COTOContainer[] | null; IsSaveContNotValid?: boolean }>

/** The numbers of containers and their seals. */
export const numbers: Rules = {
  UpdateOrderCont({ trip: { record }, action: { ListContainer, IsSaveContNotValid } }: Numbers) {
    const changed = (ListContainer ?? []).map(given => ({
      given,
      own: record.ListContainer.find(({ ID }) => ID === given.ID),
    }))
    if (!changed.length || changed.some(({ own }) => !own)) return refuse('Container không thuộc chuyến này.')
    const isDoubtful = changed.some(
      ({ given: { ContainerNo }, own }) =>
        ContainerNo && ContainerNo !== own!.ContainerNo && !isValid(ContainerNo.trim().toUpperCase()),
    )
    if (isDoubtful && !IsSaveContNotValid) return refuse('Số cont sai định dạng.', 'ContNotValid')
    for (const { given, own } of changed) {
      const [ContainerNo, SealNo1, SealNo2, SealNo3] = [
        given.ContainerNo,
        given.SealNo1,
        given.SealNo2,
        given.SealNo3,
      ].map(text => text?.trim().toUpperCase())
      Object.assign(own!, { ContainerNo, SealNo1, SealNo2, SealNo3 })
    }
  },
}
