global using Platform;
global using Platform.Web;
