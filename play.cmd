@echo off
rem Builds Thornmaw for this machine and opens it. Arguments are handed to the game.
cd /d "%~dp0"
where dotnet >nul 2>nul || (echo The .NET 10 SDK is missing. Install it and start again. & exit /b 1)
dotnet build src\Desktop -c Release --nologo -v quiet -clp:ErrorsOnly || exit /b 1
src\Desktop\bin\Release\net10.0\Thornmaw.Desktop.exe %*
