/** The settings file of each tenant server, by the server's host name as the sign-in gives it. Others use the default alone. */
export const hosts: Record<string, string | undefined> = {
  'mekong.example': 'mekong',
  'meridox.example': 'meridox',
  'test.meridox.example': 'meridox',
  'buuchinh.example': 'oraxel',
  'taydo.example': 'taydo',
  'vinhlong.example': 'vinhlong',
  'yut.example': 'yut',
  'lorbacent.example': 'lorbacent',
  'dulvec.example': 'dulvec',
  'gwendora.example': 'gwendora',
  '7pk.example': '7pk',
  'quillbert.example': 'quillbert',
  'rwqvixta.example': 'rwqvixta',
}
