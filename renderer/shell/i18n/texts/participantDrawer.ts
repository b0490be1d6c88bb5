/*
 * Holds the Spanish and Portuguese wording for a participant's side panel: its header, status,
 * note and penalty controls, form fields and rankings messages. The table is plain data keyed by
 * the English phrase or label, and each entry gives an es and a pt text. Nothing runs here beyond
 * building the object when the module loads, so a text is found by its exact key and any values
 * are put into it by whoever reads it. The import is type-only and is erased at compile time,
 * which leaves no run-time dependency on '../texts'.
 */
import type { Texts } from '../texts';

/**
 * Keys must match the looked-up string character for character, including the "·" in the resize
 * hint and the single "…" in 'Loading rankings…'; three dots would be a different key. 'Last name'
 * has an en text because its English wording, 'Last Name', differs from the key. Placeholders keep
 * their names in each language: with bib 42, 'Bib #{{bib}}' becomes "Dorsal 42" or "Número 42".
 * The penalty hint fixes the sign: 30 seconds is a penalty, -30 a bonus.
 */
export const texts: Texts = {
  Participant: { es: 'Participante', pt: 'Participante' },
  'Drag to resize · Double-click to reset': {
    es: 'Arrastra para cambiar el ancho · Doble clic para restablecerlo',
    pt: 'Arraste para mudar a largura · Clique duplo para redefinir',
  },
  'Resize participant drawer': {
    es: 'Cambiar el ancho del panel del participante',
    pt: 'Mudar a largura do painel do participante',
  },
  'Bib #{{bib}}': { es: 'Dorsal {{bib}}', pt: 'Número {{bib}}' },
  'NO RACE': { es: 'SIN CARRERA', pt: 'SEM CORRIDA' },
  'Checked in': { es: 'Presente', pt: 'Presente' },
  'Open in new tab': { es: 'Abrir en otra pestaña', pt: 'Abrir em outra aba' },
  'Restore participant status': {
    es: 'Restaurar el estado del participante',
    pt: 'Restaurar a situação do participante',
  },
  'Participant status': { es: 'Estado del participante', pt: 'Situação do participante' },
  'Participant note': { es: 'Nota del participante', pt: 'Nota do participante' },
  'Add note': { es: 'Añadir nota', pt: 'Adicionar nota' },
  'Penalty / bonus': { es: 'Penalización / bonificación', pt: 'Penalidade / bônus' },
  Seconds: { es: 'Segundos', pt: 'Segundos' },
  'Positive for penalty, negative for bonus': {
    es: 'Positivo para penalización, negativo para bonificación',
    pt: 'Positivo para penalidade, negativo para bônus',
  },
  Details: { es: 'Datos', pt: 'Dados' },
  'Delete participant': { es: 'Eliminar participante', pt: 'Excluir participante' },
  'Unable to load the participant.': {
    es: 'No se ha podido cargar el participante.',
    pt: 'Não foi possível carregar o participante.',
  },
  'Save or discard your changes before opening another participant.': {
    es: 'Guarda o descarta los cambios antes de abrir otro participante.',
    pt: 'Salve ou descarte as alterações antes de abrir outro participante.',
  },
  'Save or discard your changes before opening this participant in a tab.': {
    es: 'Guarda o descarta los cambios antes de abrir el participante en una pestaña.',
    pt: 'Salve ou descarte as alterações antes de abrir o participante em uma aba.',
  },

  Personal: { es: 'Datos personales', pt: 'Dados pessoais' },
  'Last name': { en: 'Last Name', es: 'Apellidos', pt: 'Sobrenome' },
  'Year of birth': { es: 'Año de nacimiento', pt: 'Ano de nascimento' },
  Registration: { es: 'Inscripción', pt: 'Inscrição' },
  Contact: { es: 'Contacto', pt: 'Contato' },
  'Changing race may reprocess or invalidate existing passings. You will review the impact before saving.': {
    es: 'Al cambiar de carrera, algunas pasadas pueden procesarse de nuevo o dejar de contar. Verás el efecto antes de guardar.',
    pt: 'Ao mudar de corrida, algumas passagens podem ser processadas de novo ou deixar de contar. Você verá o efeito antes de salvar.',
  },
  'Invalid email for notifications': {
    es: 'Correo no válido para avisos',
    pt: 'E-mail inválido para avisos',
  },
  'Use E.164 format, for example +34600111222': {
    es: 'Usa el formato internacional, por ejemplo +34600111222',
    pt: 'Use o formato internacional, por exemplo +34600111222',
  },
  'Will be saved as {{phone}}': { es: 'Se guardará como {{phone}}', pt: 'Será salvo como {{phone}}' },

  'Participant has no race': { es: 'El participante no tiene carrera', pt: 'O participante não tem corrida' },
  Refresh: { es: 'Actualizar', pt: 'Atualizar' },
  'Loading rankings…': { es: 'Cargando las clasificaciones…', pt: 'Carregando as classificações…' },
};
