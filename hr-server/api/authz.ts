import { rest } from '../route';

export const routes = [
  rest('POST', 'authz/:client/:source/utilizador/funcionalidades', ({ body, user }) => {
    const codes = Array.isArray(body['funcionalidades']) ? body['funcionalidades'] : [];
    return Object.fromEntries(codes.map((code) => [code, Number(user.rights.includes(code))]));
  }),
];
