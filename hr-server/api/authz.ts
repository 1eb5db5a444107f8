import { rest } from '../route';

export const routes = [
  rest('POST', 'authz/:client/:source/utilizador/funcionalidades', ({ body, user, session }) => {
    // A super user keeps that right while acting as another, or a reload would hide the way back.
    const rights = [...user.rights, ...(session?.actingAs === 'super' ? ['VORMI_SUPER_USER'] : [])];
    const codes = Array.isArray(body['funcionalidades']) ? body['funcionalidades'] : [];
    return Object.fromEntries(codes.map((code) => [code, Number(rights.includes(code))]));
  }),
];
