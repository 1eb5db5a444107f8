import type { Organisation } from '../organisation';

// Drawn portraits in place of photos. `back` and `front` are the hair behind and on the head.
const LOOKS = [
  {
    skin: '#a06a47',
    clothes: '#2b4f80',
    ground: '#d8e2ef',
    hair: '#15100e',
    back: 'M24 52c-3-24 10-37 26-37s29 13 26 37c-1 9-6 15-10 17H34c-4-2-9-8-10-17z',
    front: 'M31 44c0-14 8-22 19-22s19 8 19 22c-7-2-13-6-19-6s-12 4-19 6z',
  },
  {
    skin: '#d9a47f',
    clothes: '#34495a',
    ground: '#dfe2e4',
    hair: '#7d7f82',
    back: '',
    front: 'M31 42c-2-16 8-24 19-24s21 7 19 24c-2-5-3-9-5-12-8 2-20 2-27-1-3 4-5 8-6 13z',
  },
  {
    skin: '#c68a62',
    clothes: '#2f6b45',
    ground: '#d3e5d6',
    hair: '#2a1e18',
    back: 'M50 6c7 0 12 5 12 11s-5 10-12 10-12-4-12-10S43 6 50 6z',
    front: 'M31 43c-1-15 7-23 19-23s20 8 19 23c-3-7-8-12-19-12s-16 5-19 12z',
  },
  {
    skin: '#e8b995',
    clothes: '#1b6970',
    ground: '#cfe3e4',
    hair: '#4a2f22',
    back: 'M26 46c0-20 10-30 24-30s24 10 24 30c0 14 2 26 4 34H22c2-8 4-20 4-34z',
    front: 'M32 44c0-14 7-21 18-21 12 0 18 8 18 20-6-1-11-5-14-10-4 6-12 10-22 11z',
  },
  {
    skin: '#8d5a3b',
    clothes: '#a8592c',
    ground: '#efe0cf',
    hair: '#1d1715',
    back: '',
    front: 'M30 44c-4-18 7-28 20-28s24 10 20 28c-1-6-3-10-6-13-9 3-19 3-28 0-3 3-5 7-6 13z',
  },
  {
    skin: '#f0c8a8',
    clothes: '#5b4a86',
    ground: '#dcd8ea',
    hair: '#b5652c',
    back: 'M28 44c0-18 9-27 22-27s22 9 22 27c0 8-1 14-3 18H31c-2-4-3-10-3-18z',
    front: 'M32 43c1-13 8-19 18-19 11 0 17 7 18 19-5-2-9-6-11-11-6 7-15 11-25 11z',
  },
  {
    skin: '#eec3a0',
    clothes: '#8a3a44',
    ground: '#f0d9d9',
    hair: '#d8b274',
    back: '',
    front:
      'M30 43c-3-17 7-27 20-27 9 0 19 5 20 17 0 4 0 7-1 10-2-6-4-9-8-12-6 1-14 0-18-4-3 5-9 8-13 16z',
  },
];

/** Draws the person at this index in the organisation's list. */
export function portrait(place: number): string {
  const { skin, clothes, ground, hair, back, front } = LOOKS[place % LOOKS.length];
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="240" height="240">
    <rect width="100" height="100" fill="${ground}"/>
    <path fill="${hair}" d="${back}"/>
    <path fill="${clothes}" d="M12 104c2-22 14-32 38-32s36 10 38 32z"/>
    <path fill="${skin}" d="M42 56h16v16c0 5-4 9-8 9s-8-4-8-9z"/>
    <path opacity=".12" d="M42 61c5 4 11 4 16 0v5c-5 4-11 4-16 0z"/>
    <ellipse fill="${skin}" cx="50" cy="44" rx="18" ry="21"/>
    <path fill="${hair}" d="${front}"/>
  </svg>`;
}

export function logo({ code, name }: Organisation): string {
  const mark =
    code === 'acme'
      ? '<g fill="#c2542d"><path d="M0 16A14 14 0 0 1 14 2v28A14 14 0 0 1 0 16z"/><circle cx="22" cy="16" r="6"/></g>'
      : '<path fill="#7a3e6b" d="M14 2l14 14-14 14L0 16z"/>';
  const text = name.length * (code === 'acme' ? 11.2 : 9);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${text + 42} 32" width="${text + 42}" height="32">
    ${mark}
    <text x="40" y="23" textLength="${text}" font-family="Roboto, Arial, sans-serif" font-size="22" fill="#101e1f">${name}</text>
  </svg>`;
}
