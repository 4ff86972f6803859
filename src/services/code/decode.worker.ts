/*
 * Answers each posted question with one message: the awaited result of `decode`.
 */
import { decode, type Question } from './decode'

self.onmessage = async ({ data }: MessageEvent<Question>) => self.postMessage(await decode(data))
