import type { Translation } from "../app-localizations.ts";

/** Where Brazil says it differently from Portugal. */
export const ptBr: Translation = {
  acceptToYourFile: "acesse seus arquivos.",
  allowAccessTo: "Permitir gerenciar todos os arquivos",
  areYouSure: "Excluir do dispositivo?",
  bookmark: "Favoritos",
  delete: "Excluir",
  deleteFromDevice: "Excluir do dispositivo",
  doNotSupport: "Este tipo de arquivo não é compatível",
  empty: "Nada encontrado",
  enterPassSelect: "Digite a senha para selecionar este arquivo",
  enterPassword: "Senha do arquivo",
  enterThePassword: "Digite a senha para abrir o arquivo",
  errorCharacter: "O nome não pode ficar vazio nem ter caracteres especiais.",
  exitAndDiscard: "Descartar a seleção e voltar?",
  fileName: "Nome do arquivo",
  fileNameCannotBeEmpty: "O nome do arquivo não pode ficar vazio",
  guideMerge: "Selecione pelo menos 2 arquivos para combinar",
  mergePdfSuccess: "PDFs combinados",
  next: "Avançar",
  password: "Senha",
  pleaseEnterFileName: "Digite um nome",
  removePassword: "Remover senha",
  removePwTo: "Sem senha, o arquivo deixa de ser protegido.",
  rename: "Renomear",
  sampleFile: "Arquivo de exemplo",
  save: "Salvar",
  searchYourFile: "Pesquisar arquivos",
  setName: "Dar nome ao arquivo",
  setPassword: "Definir senha",
  setPwTo: "Defina uma senha para proteger seu PDF.",
  share: "Compartilhar",
  storagePath: "Local",
  thisSampleFile: "Este arquivo é só um exemplo",
  tryAnotherFile: "Não é possível combinar este arquivo. Tente outro.",
  type: "Tipo de arquivo",
  unableToReceiveFiles: "Não foi possível carregar os arquivos",
  welcomeTo: "Boas-vindas ao",
  wrongPassword: "Senha incorreta. Tente de novo",

  deleteFiles: {
    one: "Excluir 1 arquivo do dispositivo?",
    other: "Excluir {count} arquivos do dispositivo?",
  },
  enterPageNumber: "Digite um número ({first}-{last})",
  file: { zero: "0 arquivos", one: "1 arquivo", other: "{count} arquivos" },
  passwordProtected: "“{fileName}” está protegido por senha",
  shareMessage:
    "Estou compartilhando este arquivo pelo {appName}. É muito fácil ver e editar documentos. Experimente aqui: {link}",

  nameTaken: "Já existe um arquivo com este nome",
  nameTooLong: "Este nome é longo demais",

  fileNotFound: "Arquivo não encontrado",
  fileNotFoundText: "Não é possível abrir o documento porque ele não foi encontrado.",
  formatErrorText: "Não é possível abrir o documento porque ele está corrompido ou não é um PDF.",

  noSpace: "Não há mais espaço livre neste dispositivo",
  notRunning: "O Paperlon não está mais em execução. Inicie-o novamente.",

  showPassword: "Mostrar senha",
};
